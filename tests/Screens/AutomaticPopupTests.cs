/*
 * Checks when popups that open by themselves may appear, and in which order. One theory crosses
 * the player situations with the triggers: it starts a game, brings the player into the situation,
 * fires the trigger, and expects the popup to wait until the player has left and then to open
 * once. The situation and trigger strings are the keys on which the helper methods branch, so a
 * renamed string has to change there too. A second test lets two ended events compete and reads
 * the order of their notices. Popups are told apart by the analytics name passed to NoticePopup,
 * not by their type.
 */
using Tests.MetaTests;
using Tests.PopupsTests;

namespace Tests.ScreensTests;

public class AutomaticPopupTests : MakeoverTestBase
{
    private const string TreasureChestTapTarget = "px:560,1500";

    private static readonly string[] PlayerSituationNames =

        [
            "home",
            "board",
            "change of screen",
            "flying rewards",
            "input block",
            "open popup",
            "character editor",
            "makeover options",
            "character reveal",
            "visit to a character",
        ],
        PopupTriggers = ["regular check", "queued popup", "return after a break", "landing rewards", "end of an event"];

    /// <summary>
    /// Ten situations times five triggers give 50 cases, each row in the order of the theory's
    /// parameters.
    /// </summary>
    public static IEnumerable<object[]> SituationsAndTriggers =>
        PlayerSituationNames.SelectMany(situation => PopupTriggers.Select(trigger => new object[] { situation, trigger }));

    /// <summary>
    /// Set in the "input block" situation and disposed when the player leaves it; null in the
    /// others.
    /// </summary>
    private InputBlock? _inputBlock;

    /// <summary>
    /// The popup of the "open popup" situation is a NoticePopup too, but its name is "open", so it
    /// does not count.
    /// </summary>
    private static bool IsNewsPopupOpen => PopupManager.FindActivePopup()?.GetNameForAnalytics() == "news";

    [Theory]
    [MemberData(nameof(SituationsAndTriggers))]
    public void AnAutomaticPopupOpensAsSoonAsTheSituationAllowsItAndOnlyOnce(string situation, string trigger)
    {
        StartGameForSituation(situation);
        PutPlayerInSituation(situation);
        TriggerPopup(trigger);
        WaitWhileSituationLasts(situation);
        // On the board, only popups that were queued explicitly can open.
        bool canOpenImmediately = situation == "home" || (situation == "board" && trigger == "queued popup");
        Assert.Equal(canOpenImmediately, IsNewsPopupOpen);

        // Where the popup is already open, there is nothing left to wait for.
        if (!IsNewsPopupOpen)
            MakePlayerLeaveSituation(situation);
        // Other popups may come before the news, so they are closed on the way to it.
        Assert.True(Game.ClosePopupsUntil(() => IsNewsPopupOpen));
        Assert.Equal(1, PopupManager.GetActivePopupCount());

        // Closing whatever else follows must not bring the news back.
        Game.CloseTopPopup();
        Assert.False(Game.ClosePopupsUntil(() => IsNewsPopupOpen));
    }

    private void WaitWhileSituationLasts(string situation)
    {
        bool endsAutomatically = situation is "change of screen" or "flying rewards";
        Game.RunFor(endsAutomatically ? 0.1f : 3);
    }

    private void StartGameForSituation(string situation)
    {
        // After any other character, a popup about the next one could open.
        if (situation == "character reveal")
            StartMakeoverAtTask(CurrentGame.MainBoardData.MakeoverData.Characters.Count, 9);
        else
            StartMakeoverAtTask(2, 3);
    }

    [Fact]
    public void AllPopupsOfAnEndedEventOpenBeforeThoseOfTheNextEvent()
    {
        GoHome();
        foreach (var eventName in new[] { "hats", "season" })
            CurrentGame.Features!.StartHandler(new EndedEventHandler($"{eventName} first", $"{eventName} second"));
        List<string> shownNotices = [];
        // Each round gives the next popup one second to open; the first second without one ends
        // the loop.
        for (Game.RunFor(1); PopupManager.FindActivePopup() is { } popup; Game.RunFor(1))
        {
            shownNotices.Add(popup.GetNameForAnalytics());
            Game.PressKey(Key.Escape);
        }
        Assert.Equal(["hats first", "hats second", "season first", "season second"], shownNotices);
    }

    /// <summary>
    /// "home" has no branch: the player stays where StartMakeoverAtTask has left the game.
    /// </summary>
    private void PutPlayerInSituation(string situation)
    {
        if (situation is "board" or "change of screen")
            Tap("PlayButton");
        if (situation == "change of screen")
            Game.Tap("HomeButton");
        else if (situation == "flying rewards")
            GrantGemsAndFlyThemToCounter();
        else if (situation == "input block")
            _inputBlock = InputBlocker.Block();
        else if (situation == "open popup")
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "open"));
        else if (situation == "character editor")
            Tap("EditCharacterIcon");
        else if (situation is "makeover options" or "character reveal")
            Tap("TaskButton", "PayButton");
        else if (situation == "visit to a character")
            Tap("CharacterCollectionButton", "Card1/VisitButton");
    }

    private void MakePlayerLeaveSituation(string situation)
    {
        if (situation == "character reveal")
            Tap("ContinueButton", "ContinueButton", TreasureChestTapTarget, TreasureChestTapTarget);
        else if (situation == "makeover options")
            Tap("Option1", "ApplyOptionButton");
        else if (situation == "input block")
            _inputBlock!.Dispose();
        else if (situation is not ("change of screen" or "flying rewards"))
            PressEscape();
    }

    /// <summary>
    /// Works in two stages: the first makes a popup due, the second makes the game look for it. A
    /// queued popup and an ended event need no second stage.
    /// </summary>
    private void TriggerPopup(string trigger)
    {
        if (trigger == "queued popup")
            PopupManager.OpenWhenIdle<NoticePopup>(() => OpenNoticePopup("news"));
        else if (trigger == "end of an event")
            CurrentGame.Features!.StartHandler(new EndedEventHandler("news"));
        else
        {
            // Set when the popup opens, not when it is requested, so a request that the situation
            // holds back stays due, and one that was shown is not repeated.
            var wasShown = false;
            PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() => wasShown ? null : new(PopupPriority.News, () =>
                    {
                        wasShown = true;
                        OpenNoticePopup("news");
                    }));
        }

        if (trigger == "regular check")
            DuePopupOpener.TryOpenDuePopupImmediately();
        else if (trigger == "return after a break")
            Game.MinimizeWindowFor(31 * 60);
        else if (trigger == "landing rewards")
            GrantGemsAndFlyThemToCounter();
    }

    private static void OpenNoticePopup(string name) =>
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);

    /// <summary>
    /// Serves as a situation and as a trigger, so one of the cases grants the five gems twice.
    /// </summary>
    private static void GrantGemsAndFlyThemToCounter() =>
        new ConfiguredCurrencyReward { Id = (int)CollectableType.Gem, Quantity = 5 }
            .GrantReward("test")
            .FlyToCounters();

    /// <summary>An event that is over and shows its last notices one by one.</summary>
    private sealed class EndedEventHandler(params string[] noticeNames) : FeatureHandlerBase, IEventRunHandler
    {
        /// <summary>
        /// EventRun is built anew on each read, so it reports the change as soon as ShowEndPopup
        /// has begun.
        /// </summary>
        private bool _wasEndPopupShown;

        public EventRun EventRun => new(EndTimeMs: 0, HasPlayerJoined: true, _wasEndPopupShown);

        public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected;

        public GrantedRewards ClaimRemainingRewards() => new([]);

        /// <summary>
        /// Opens the first notice directly and queues the rest behind it. With a single name, as
        /// for "news", nothing is queued.
        /// </summary>
        public void ShowEndPopup(GrantedRewards remainingRewards)
        {
            _wasEndPopupShown = true;
            OpenNoticePopup(noticeNames[0]);
            foreach (var noticeName in noticeNames.Skip(1))
                PopupManager.OpenWhenIdle<NoticePopup>(() => OpenNoticePopup(noticeName));
        }
    }
}
