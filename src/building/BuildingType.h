#pragma once

#include "engine/enum.h"

// Kinds of buildings that the game knows by name: rows of t_building_base. They read as ints.
// clang-format off
NUMBERS(BuildingType,
  // Factories
  shipinjiagongchang = 101,
  gaodianfang = 102,
  fangzhichang = 103,
  zhiyichang = 104,
  siliaochang = 105,
  kuaicandian = 106,
  ruzhipinchang = 107,
  guantouchang = 108,
  guozhichang = 109,
  yaochang = 110,
  fengmijiagongchang = 111,
  lingshichang = 113,
  tiaoliaochang = 114,
  zhitangchang = 115,
  shougongfang = 116,
  shaokaodian = 117,
  shuichang = 118,
  // Farming
  gengdi = 201,
  danjichang = 202,
  nainiuchang = 203,
  yangzhuchang = 204,
  roujichang = 205,
  yangyangchang = 206,
  yutang = 207,
  fengmichang = 208,
  cangku = 301,
  // Services
  fandian = 401,
  dianyingyuan = 402,
  huaxuechang = 403,
  minxiu = 404,
  chuzuchegongsi = 405,
  jiudian = 406,
  // Trade
  shangdian = 501,
  rencaishichang = 502,
  nongmaoshichang = 503,
  weijiesuodikuai = 601,  // land that is not open yet
  // Heritage sites
  binggongjiuzhi = 701,
  hongsejidi = 702,
  lianhuashan = 703,
  jinianlingyuan = 704,
  jinianguan01 = 705,
  jiniandiaoxiang = 706,
  jinianguan02 = 707,
  nongyansuo = 901,
  // Logistics
  kuaidizhan = 2101,
  gaotie = 2201,
  chuzhankou = 2202,
  guidao = 2203,
  gangkou = 2301,
  // Commerce
  shangye01 = 2401,
  shangye02 = 2402,
  shangye03 = 2403,
  shangye04 = 2404,
  fishing = 2404,
  mingpai = 2502)  // the sign with the town's name
// clang-format on
