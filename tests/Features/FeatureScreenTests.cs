/*
 * Drives a headless game through its features and checks what is on screen. One test describes the
 * home screen and the board, restarts the game and expects the same lists again. The other two
 * open popups one after another and collect the paths of texts and pictures that are empty. They
 * all read the node tree through VisualDescriber, and popups are taken from the top layer, so a
 * popup must be open and settled before it is described. Empty parts are gathered over a whole run
 * and asserted once at the end, so one failure names them all.
 */
using Tests.PopupsTests;
using Tests.RecurringEventsTests;
using Tests.StartupTests;

namespace Tests.FeaturesTests;

public sealed class FeatureScreenTests
{
    /// <summary>These parts of a popup may be empty.</summary>
    private static readonly string[] PathsOfOptionalPopupParts =
    [
        "/AmountText",
        "/HeadingText",
        "Frame/EventThemeApplier",
        "CellButton/ItemImage",
        "StoryPanel/RewardInfoText",
        "NameField/Label",
        "/PrizeWheelSlot",
        "Picture/FrontPicture",
        "Face/Caption",
    ];

    /// <summary>
    /// A name without an entry in RecurringEventTestGame's dictionary still gets a test: OpenPopup
    /// returns false for it and only the screens are compared.
    /// </summary>
    public static TheoryData<string> FeatureNames => [.. TimedFeatureTestGame.FeatureNames.Where(name => name != "Garden"), "Album"];

    [Theory]
    [MemberData(nameof(FeatureNames))]
    public void ScreensLookTheSameAfterARestart(string name)
    {
        using var game = TimedFeatureTestGame.CreateGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        game.EarnFeatureReward();
        game.GoHomeAndCloseAllPopups();
        // The claim comes between two earned rewards, so the state that must survive the restart
        // includes progress made after a claim.
        game.StartClaimingReward();
        game.CloseAllPopups();
        game.EarnFeatureReward();
        game.GoHomeAndCloseAllPopups();
        // Some events grant pending rewards when their popup opens.
        OpenPopup();
        game.CloseAllPopups();
        var home = GetVisibleParts();
        GoToBoard();
        var board = GetVisibleParts();

        game.Restart();
        // The board is compared first and home last, the reverse of the recording. GoToBoard works
        // from either screen, so it does not matter on which one the restarted game begins.
        game.CloseAllPopups();
        GoToBoard();
        Assert.Equal(board, GetVisibleParts());
        game.GoHomeAndCloseAllPopups();
        Assert.Equal(home, GetVisibleParts());

        void GoToBoard()
        {
            if (game.ScreenName == "home")
                game.GoToBoard();
        }

        List<string> GetVisibleParts()
        {
            // Both sides of the comparison wait equally long, so that things still moving after a
            // change of screen do not count as differences.
            game.RunFor(5);
            var seen = VisualDescriber.Describe(Node.Root);
            // The condition itself opens the popup. Its parts go behind those of the screen, and
            // as Assert.Equal compares lists in order, both recordings must be built in this
            // order. Closing the popup afterwards leaves the game on the home screen for the next
            // step.
            if (game.ScreenName == "home" && OpenPopup())
            {
                seen.AddRange(VisualDescriber.Describe(PopupManager.FindPopupInTopLayer<BasePopup>()!.Node));
                game.CloseAllPopups();
            }
            // Ripples on the water appear at random.
            seen.RemoveAll(part => part.Contains("pool/ripple"));
            return seen;
        }

        bool OpenPopup()
        {
            if (!RecurringEventTestGame.EventIdsAndSecondsUntilStartByName.TryGetValue(name, out var turn))
                return false;
            CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(turn.ID)!.OpenEventPopup();
            // Input may still be accepted right after the call, so the popup gets a moment to
            // begin opening before the wait for input; without it that wait could end at once.
            game.RunFor(0.1f);
            game.RunUntil(() => game.AcceptsInput);
            game.RunFor(3);
            return true;
        }
    }

    [Theory]
    [InlineData("home")]
    [InlineData("board")]
    public void NoPopupLeavesATextOrAPictureEmpty(string screenName)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var tour = game.StartWithAllFeaturesAndGetPopups(screenName);
        List<string> emptyParts = [];
        foreach (var (name, open) in tour)
        {
            open();
            // AddRange goes through the lazy query here, while the popup is still open. Kept as a
            // query and read after the closing, it could look at nodes that are gone.
            emptyParts.AddRange(FindEmptyTextsAndPictures(game, name));
            HastyInputTests.CloseAllPopupsAndReturnToScreen(game, screenName);
        }
        Assert.Empty(emptyParts);
    }

    [Fact]
    public void NoPopupOfAnEventLeavesATextOrAPictureEmpty()
    {
        using var game = new HeadlessGame();
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.StartAtLevel(9);
        game.GoHomeAndCloseAllPopups();
        List<string> emptyParts = [];
        foreach (var (name, (id, _)) in RecurringEventTestGame.EventIdsAndSecondsUntilStartByName)
        {
            var handler = CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(id)!;

            RecurringEventCheats.SetEventTime(id, EventPhase.Teaser);
            // A change of phase can bring up popups by itself. They are closed first, so that the
            // popup checked next is the one that the handler opens.
            HastyInputTests.CloseAllPopupsAndReturnToScreen(game, "home");
            handler.OpenEventPopup();
            CheckAndClosePopup($"{name} {EventPhase.Teaser}");

            RecurringEventCheats.SetEventTime(id, EventPhase.Start);
            HastyInputTests.CloseAllPopupsAndReturnToScreen(game, "home");
            handler.OpenEventPopup();
            CheckAndClosePopup($"{name} {EventPhase.Start}");
            // The first popup was the invitation.
            handler.OpenEventPopup();
            CheckAndClosePopup($"{name} main");
            PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(handler), handler.Content.InfoPopup);
            CheckAndClosePopup($"{name} info");

            // No popup is opened by hand for this phase: the check waits for the one that the end
            // of the event brings up.
            RecurringEventCheats.SetEventTime(id, EventPhase.End);
            CheckAndClosePopup($"{name} {EventPhase.End}");
        }
        Assert.Empty(emptyParts);

        void CheckAndClosePopup(string popup)
        {
            emptyParts.AddRange(FindEmptyTextsAndPictures(game, popup));
            HastyInputTests.CloseAllPopupsAndReturnToScreen(game, "home");
        }
    }

    private static IEnumerable<string> FindEmptyTextsAndPictures(HeadlessGame game, string popupName)
    {
        game.RunUntil(() => game.AcceptsInput && game.PopupName != "none");
        game.RunFor(1);
        // Optional parts are matched by the end of their path: "Shop/AmountText" is dropped
        // because of "/AmountText", but "Shop/BigAmountText" is kept since the slash must match
        // too. Repeated paths count once, and the line break puts each finding on a line of its
        // own in the failure message.
        return VisualDescriber
            .FindEmptyVisuals(PopupManager.FindPopupInTopLayer<BasePopup>()!.Node)
            .Where(part => !PathsOfOptionalPopupParts.Any(part.EndsWith))
            .Distinct()
            .Select(part => $"{popupName}: {part}\n");
    }
}
