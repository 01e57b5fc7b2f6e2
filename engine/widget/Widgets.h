#pragma once

/// All widget kinds. Their headers stand beside this one.
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/DigitLabel.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/ListView.h"
#include "engine/widget/LoadingBar.h"
#include "engine/widget/PageView.h"
#include "engine/widget/Panel.h"
#include "engine/widget/Picture.h"
#include "engine/widget/RichText.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Slider.h"
#include "engine/widget/Text.h"
#include "engine/widget/Widget.h"
