/*
 * Plays short scripts in a game without a screen and compares the analytics reports that they
 * cause with expected ones. Each row of data holds a description for the failure message, a
 * script, the names of the reports to look at, and the expected reports in order. The test method
 * brings the game to the home screen, throws away the reports made on the way, runs the script and
 * then compares. A row passes if the number of reports is right and each report contains the
 * values expected at its position.
 */
namespace Tests.AnalyticsTests;

/// <summary>
/// Tests reports that the simulated player never causes. In the scripts, 11_4 and 11_5 are make-up items, 10_4 is a spawner, and 510_1 is a
/// box with a choice of items.
/// </summary>
public sealed class ScriptedReportTests : IDisposable
{
    /// <summary>
    /// A day has 86400 seconds, so this is 2.95 days or 254,880 seconds. The test passes it on when
    /// it starts the game at a level.
    /// </summary>
    private const double SecondsUntilSaturday = 2.95 * 86400;

    /// <summary>
    /// xUnit creates a new instance of this class for each row, so no row sees the purchases,
    /// popups or ad settings of another one.
    /// </summary>
    private readonly HeadlessGame _game = new(isDeveloper: true);

    /// <summary>
    /// xUnit calls this after each row, also when the assertion has failed, so that the game of one
    /// row is closed before the next one starts.
    /// </summary>
    public void Dispose() => _game.Dispose();

    /// <param name="reportNames">The names of the reports to check.</param>
    /// <param name="expectedReports">All reports of these names, each with some of its values.</param>
    [Theory]
    [InlineData(
        "a purchase is cancelled",
        "cheat ShowOffer; wait PurchaseButton; tap PurchaseButton; wait PaymentStoreDialog/TakeButton; key Escape; step 3",
        "screen_shown purchase purchase_fail",
        "screen_shown type=1+1_double_treat",
        "screen_shown type=purchase_fail detail=double_treat"
    )]
    [InlineData(
        "a package of the weekend offer is bought",
        "tap WeekendTrioIcon; wait PurchaseButton; tap PurchaseButton; wait PaymentStoreDialog/TakeButton; step 1; tap PaymentStoreDialog/TakeButton; step 3",
        "purchase multi_choice_purchase",
        "purchase purchase_id=weekend_gems amount=100 offer_type=pickonebuyall0 offer_coating=weekend_trio",
        """multi_choice_purchase purchase_id=weekend_gems all_options_prices={"1":"199","2":"199","3":"199","4":"499"}"""
    )]
    [InlineData(
        "the safe is opened and bought",
        "cheat FillSafe Gems=300; tap GemSafeHomeIcon; wait PurchaseButton; tap PurchaseButton; wait PaymentStoreDialog/TakeButton; step 1; tap PaymentStoreDialog/TakeButton; step 3",
        "safe_open purchase",
        "safe_open gem_amount=180",
        "purchase trigger=meta amount=180 purchase_id=safe_1"
    )]
    [InlineData(
        "the prize wheel is stopped",
        "tap PrizeWheelIcon; step 2; cheat ArrangeSpin SpinLevel=0 RewardIndex=3; tap StopButton; step 1",
        "jackpot_enter",
        "jackpot_enter sort=0 reward=spawner_10_1"
    )]
    [InlineData(
        "an item of the hot sales is bought",
        "tap PlayButton; step 3; tap ShopButton; step 2; tap px:563,2124; step 2",
        "hot_sales_get",
        "hot_sales_get position_in_list=2 hot_sales_type=gem hot_sales_location=shop remaining_stock=2 total_stock=3"
    )]
    [InlineData(
        "a free daily supply is taken",
        "tap PlayButton; step 3; tap ShopButton; step 3; tap SupplyCard/PriceButton; step 4",
        "daily_supply_shown daily_supply_claim",
        "daily_supply_shown claim_type=free reward_id=360_1 remaining_stock=1 total_stock=1 position_in_list=1 amount=1",
        "daily_supply_shown claim_type=free reward_id=gem_5 position_in_list=2 amount=5",
        "daily_supply_shown claim_type=gem daily_supply_price=15 reward_id=170_1 remaining_stock=2 total_stock=2 position_in_list=3",
        "daily_supply_shown claim_type=rewarded daily_supply_price=0 reward_id=energy_15 position_in_list=4",
        "daily_supply_claim claim_type=free reward_id=360_1 remaining_stock=0",
        "daily_supply_shown claim_type=free reward_id=360_1 remaining_stock=0"
    )]
    [InlineData(
        "a portrait is chosen",
        "tap AvatarButton; step 2; tap character_jin; step 1; tap PlayerProfilePopup/SaveButton; step 2",
        "pfp_change",
        "pfp_change pfp_pick=character_jin"
    )]
    [InlineData(
        "a name for the leaderboard is entered",
        "tap TrophyButton; step 3; tap ChangeNamePopup/NameField; type Mae; step 1; tap DoneButton; step 4",
        "leaderboard_signup",
        "leaderboard_signup leaderboard_name=Mae"
    )]
    [InlineData(
        "the popup that offers to pop a bubble is closed",
        "tap PlayButton; step 3; put 3,4 11_5 bubbled; tap 3,4; step 1; tap OpenBubblePopupButton; step 1; tap BubblePopPopup/CloseButton; step 1",
        "pop_up_response",
        "pop_up_response pop_up_name=bubble_pin_11_5 pop_up_response=Dismiss"
    )]
    [InlineData(
        "a bubble is popped",
        "tap PlayButton; step 3; put 3,4 11_5 bubbled; tap 3,4; step 1; tap OpenBubblePopupButton; step 1; tap BubblePopPopup/RoseButton; step 1",
        "pop_up_response bubble_pop",
        "bubble_pop item=11_5 trigger=pin bubble_timer=60_57 spawn_trigger=random",
        "pop_up_response pop_up_name=bubble_pin_11_5 pop_up_response=Break"
    )]
    [InlineData(
        "gems pop a bubble, recharge a spawner and buy an inventory slot",
        "tap PlayButton; step 3; put 3,5 11_5 bubbled; tap 3,5; step 1; tap PopWithGemsButton; step 2;"
            + "put 4,5 10_4 empty; tap 4,5; step 1; tap RechargeSpawnerWithGemsButtonView; step 2; tap InventoryButton; step 2; tap Slot5; step 2",
        "gem_spend bubble_pop spawner_recharge",
        "gem_spend trigger=bubble_11_5 amount=5",
        "bubble_pop item=11_5 trigger=gem_spend bubble_gem=5_5 spawn_trigger=random",
        "gem_spend trigger=spawner_10_4 amount=5",
        "spawner_recharge item=10_4 trigger=gem_spend",
        "gem_spend trigger=inventory_6 amount=10"
    )]
    [InlineData(
        "gems free an item from jelly, and ad clips pop a bubble and recharge a spawner",
        "ads revenue 0.02; tap PlayButton; step 3; put 3,4 11_4 jelly; tap 3,4; step 1; tap RemoveJellyWithGemsButton; step 2;"
            + "put 3,4 11_5 bubbled; tap 3,4; step 1; tap PopWithAdButton; wait SkipButton; tap SkipButton; step 4;"
            + "put 3,4 10_4 empty; tap 3,4; step 1; tap RechargeSpawnerWithAdButtonView; wait SkipButton; tap SkipButton; step 4",
        "gem_spend rewarded_shown bubble_pop spawner_recharge",
        "gem_spend trigger=jelly_11_4",
        "rewarded_shown trigger=bubble_11_5",
        "bubble_pop item=11_5 trigger=reward",
        "rewarded_shown trigger=spawner_10_4",
        "spawner_recharge trigger=rewarded"
    )]
    [InlineData(
        "the shop is opened twice, and then the energy popup",
        "tap ShopButton; step 2; tap ShopPopup/CloseButton; step 2; tap GemPanel; step 2; tap ShopPopup/CloseButton; step 2;"
            + "tap EnergyPanel; step 2; tap EnergyPopup/CloseButton; step 2",
        "screen_shown",
        "screen_shown type=new_shop trigger=click_meta detail=gem_hud_meta",
        "screen_shown type=new_shop trigger=click_meta detail=gem_hud_meta",
        "screen_shown type=energy trigger=click_meta"
    )]
    [InlineData(
        "an item is picked from a box",
        "tap PlayButton; step 3; put 3,5 510_1; tap 3,5; step 1; tap 3,5; step 2; tap px:563,1208; step 1; tap PickButton; step 3",
        "pick_box",
        "pick_box pick_box_id=510_1"
    )]
    [InlineData(
        "an ad clip gives energy, and the next one fails",
        "ads revenue 0.02; tap EnergyPanel; step 2; tap AdRefillButton; wait SkipButton; tap SkipButton; step 4;"
            + "ads fail; tap EnergyPanel; step 2; tap AdRefillButton; step 4",
        "ad_impression rewarded_shown rewarded_dismiss rewarded_failtoshown",
        "ad_impression ad_source=salon ad_format=rewarded value=0.02 currency=USD",
        "rewarded_shown trigger=energy ecpm=0.02 ad_id=SalonClip",
        "rewarded_dismiss trigger=energy ecpm=0.02 is_reward_gained=1",
        "rewarded_failtoshown error=AdDisplayFailed"
    )]
    [InlineData(
        "an interstitial is shown, and the next one fails",
        "ads revenue 0.02; tap PlayButton; step 3; cheat ShowInterstitialForce; wait SkipButton; tap SkipButton; step 4;"
            + "ads fail; cheat ShowInterstitialForce; step 4",
        "ad_impression interstitial_shown interstitial_dismiss interstitial_failtoshown",
        "ad_impression ad_source=salon ad_format=interstitial value=0.02 currency=USD",
        "interstitial_shown trigger=test ecpm=0.02 imp_trigger=interstitial",
        "interstitial_dismiss trigger=test ecpm=0.02 imp_trigger=interstitial",
        "interstitial_failtoshown error=AdDisplayFailed imp_trigger=interstitial"
    )]
    public void EachActionIsReportedWithItsValues(string action, string script, string reportNames, params string[] expectedReports)
    {
        // Leaderboard, SpecialOffers and Safe are not among the features that DefaultTestSettings
        // enables, but scripts here tap their buttons. The call comes before the start of the
        // level, so that the features are enabled by then.
        HeadlessGame.EnableGameFeatures("Leaderboard", "SpecialOffers", "Safe", "HotSales");
        // The journal starts before the level does. It therefore also collects reports from the
        // start, which are dropped below.
        var journal = _game.StartAnalyticsReportJournal();
        _game.StartAtLevel(14, SecondsUntilSaturday);
        // The scripts expect to begin on the home screen; those that play on the board tap
        // PlayButton first. The condition is never true, so it can't end the closing of popups
        // early.
        _game.GoHomeAndClosePopupsUntil(() => false);
        // The result is ignored on purpose: the call only moves the starting point of the next
        // one. Without it, a screen_shown report from a popup at the start would be counted as an
        // effect of the script, and the row that expects exactly three of them would fail.
        journal.GetReportsSinceLastCall();
        // A script is one string of commands separated by semicolons. What the runner writes goes
        // to TextWriter.Null and is lost, so a failure has to be understood from the message of
        // the assertion below.
        new GameScriptRunner(_game, TextWriter.Null).RunCommands(script);

        // The order of the names doesn't matter, while the order of the expected reports does. A
        // row can also name a report that it doesn't expect: the cancelled purchase asks for
        // purchase and purchase_fail but expects two screen_shown reports, which proves that the
        // other two were not sent. Reports with other names are ignored.
        var reports = journal.GetReportsSinceLastCall(reportNames.Split(' ')).Select(report => report.ToShortString()).ToList();
        // The counts must be compared too, because Zip stops at the end of the shorter list and
        // would overlook a missing or surplus report. The message shows both lists, as the
        // condition alone wouldn't tell which report differs.
        Assert.True(
            reports.Count == expectedReports.Length && reports.Zip(expectedReports).All(pair => HasValues(pair.First, pair.Second)),
            $"The reports of this action are wrong: {action}. They are\n{string.Join('\n', reports)}\nand should be\n{string.Join('\n', expectedReports)}"
        );

        // The expected words must be a subset of the words of the report, so values that a row
        // leaves out are not checked, and their order is free. The name of the report is the first
        // word and is compared like the values. Whole words are compared: amount=5 doesn't match
        // amount=50. An expected value must not contain a space, since it would be split; the JSON
        // text of all_options_prices has none.
        static bool HasValues(string report, string expectedValues) => !expectedValues.Split(' ').Except(report.Split(' ')).Any();
    }
}
