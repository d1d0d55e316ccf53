using System.Reflection;

namespace Tests.PopupsTests;

/// <summary>Popups that need a rule of their own must not be added without it.</summary>
public class PopupRowTests
{
    private static readonly Type[] Classes = typeof(BasePopup).Assembly.GetTypes();

    [Theory]
    [InlineData(
        nameof(BasePopup.CloseAction),
        "BoardWeekInfoPopup CalendarPopup PrizeWheelPopup EndlessTreasureUIController SafeInfoPopup "
            + "RecurringEventClaimRewardsContent SeasonPassStartPopup SeasonPassInfoPopup SeasonPassUIController "
            + "SeasonPassPurchaseSuccessPopup InventoryPopup ChangeNamePopup EarnCoinsPopup EnergyPopup ItemTreePopup MetaTasksPopup "
            + "NewCharacterPopup RewardsShowAreaView PurchaseCompletePopup PurchaseFailPopup ShopPopup SpecialOfferBundlePopup "
            + "TermsPrivacyPopup ArchivePopup SpecialOfferPopup"
    )]
    [InlineData(nameof(BasePopup.BackAction), "BoosterActivePopup InventoryPopup SpecialTaskPopupView ShopPopup")]
    public void A_popup_with_a_rule_of_its_own_overrides_it(string rule, string popups) =>
        Assert.Empty(
            from type in Classes
            where type.IsSubclassOf(typeof(BasePopup)) && !type.IsAbstract && popups.Split(' ').Contains(type.Name)
            where
                type.GetProperty(rule, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!.DeclaringType
                == typeof(BasePopup)
            select type.Name
        );

    [Fact]
    public void Every_popup_class_has_a_view()
    {
        string views = string.Concat(Assets.List("views", "*.xml").Select(Assets.Text));
        Assert.Empty(
            from type in Classes
            where type.IsSubclassOf(typeof(BasePopup)) && !type.IsAbstract
            where !System.Text.RegularExpressions.Regex.IsMatch(views, $"class=\"[^\"]*\\b{type.Name}\\b")
            select type.Name
        );
    }
}
