/*
 * Chooses one of three fixed layouts by the width of the window. They are static and constant, so
 * the reference that For returns stays valid and its address may be kept. It doesn't follow the
 * window: after a change of width, For has to be asked again.
 */
#include "app/selector/selector_layout.h"

namespace app {

const SelectorLayout& SelectorLayout::For(float windowWidth) {
    // The two zeros are switches: menuWidth 0 makes HasTabBar true, and searchWidth 0 gives the
    // search field the rest of its row.
    static const SelectorLayout PHONE{.menuWidth = 0,
                                      .menuPadding = {4, 4},
                                      .margin = {16, 16, 16, 0},
                                      .title = {24, 30, 800, 1},
                                      .cross = {-8, -10},
                                      .gap = 10,
                                      .metre = 13.5f,
                                      .searchWidth = 0};
    static const SelectorLayout TABLET{.menuWidth = 216,
                                       .menuPadding = {10, 10, 22, 14},
                                       .margin = {24, 24, 24, 0},
                                       .title = {30, 36, 800, 1},
                                       .cross = {-18, -18},
                                       .gap = 12,
                                       .metre = 20,
                                       .searchWidth = 0};
    static const SelectorLayout DESKTOP{.menuWidth = 272,
                                        .menuPadding = {16, 16, 26, 20},
                                        .margin = {40, 40, 28, 0},
                                        .title = {30, 36, 800, 1},
                                        .cross = {-28, -24},
                                        .gap = 16,
                                        .metre = 30,
                                        .searchWidth = 300};
    // Each limit still belongs to the smaller layout: 720 gives PHONE, 721 and 1100 give TABLET,
    // 1101 gives DESKTOP.
    if (windowWidth <= 720) return PHONE;
    return windowWidth <= 1100 ? TABLET : DESKTOP;
}

}  // namespace app
