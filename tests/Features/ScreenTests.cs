/*
 * Compares and inspects what is visible on the screen for many features. One test plays a feature
 * through earning and claiming, records the home screen and the board, restarts, and expects the
 * same lists again. The other two open popups one after another, from a tour or from the phases of
 * events, and gather through HolesOf the places where a text or picture is missing. They collect
 * the holes of the whole run before asserting, so one failure names them together.
 */
using Tests.PopupsTests;
using Tests.RecurringEventsTests;

namespace Tests.FeaturesTests;

/// <summary>What all features have in common for the eye.</summary>
public sealed class ScreenTests
{
    /// <summary>Left empty on purpose: a count of one, a line that only some forms have, a place for what may come.</summary>
    private static readonly string[] Spare =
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

    public static TheoryData<string> Features => [.. LastMinute.Names.Where(name => name != "Garden"), "Album"];

    /// <summary>What was earned and claimed looks the same when it is read from the record: icons, counters, customers, and the event's popup.</summary>
    [Theory]
    [MemberData(nameof(Features))]
    public void ARestartChangesNothingOnTheScreen(string name)
    {
        using var game = LastMinute.Of(name);
        game.Join();
        game.BeQuiet();
        game.Earn();
        game.ComeHome();
        game.BeginClaim();
        game.BeQuiet();
        game.Earn();
        game.ComeHome();
        // Some pay what is due as they open.
        OpenPopup();
        game.BeQuiet();
        var home = Look();
        GoToBoard();
        var board = Look();

        // Home was recorded first, but after the restart the board is compared first. GoToBoard
        // does nothing if the game is already there.
        game.Restart();
        game.BeQuiet();
        GoToBoard();
        Assert.Equal(board, Look());
        game.ComeHome();
        Assert.Equal(home, Look());

        void GoToBoard()
        {
            if (game.ScreenName == "home")
                game.GoToBoard();
        }

        // Five seconds let movement settle before the nodes are read. At home the nodes of the
        // event's popup are added to the list, so the result depends on the screen it is called
        // from.
        List<string> Look()
        {
            game.RunFor(5);
            var seen = Sight.Of(Node.Root);
            if (game.ScreenName == "home" && OpenPopup())
            {
                seen.AddRange(Sight.Of(PopupManager.FindTopLayerPopup<BasePopup>()!.Node));
                game.BeQuiet();
            }
            // Rings on the water come and go.
            seen.RemoveAll(thing => thing.Contains("pool/ripple"));
            return seen;
        }

        // Returns false for a name without an entry in TimedEvent.Turns, and Look then records the
        // bare screen. Otherwise it waits for input and three seconds more, so that the popup is
        // not recorded while it is still opening.
        bool OpenPopup()
        {
            if (!TimedEvent.Turns.TryGetValue(name, out var turn))
                return false;
            CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(turn.ID)!.OpenPopup();
            game.RunFor(0.1f);
            game.RunUntil(() => game.AcceptsInput);
            game.RunFor(3);
            return true;
        }
    }

    [Theory]
    [InlineData("home")]
    [InlineData("board")]
    public void NoPopupLeavesATextOrAPictureEmpty(string place)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var tour = game.ArriveForTour(place);
        List<string> holes = [];
        foreach (var (name, open) in tour)
        {
            open();
            holes.AddRange(HolesOf(game, name));
            HastyHandsTests.Sweep(game, place);
        }
        Assert.Empty(holes);
    }

    [Fact]
    public void NoFormOfAnEventLeavesATextOrAPictureEmpty()
    {
        using var game = new HeadlessGame();
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        List<string> holes = [];
        foreach (var (name, (id, _)) in TimedEvent.Turns)
        {
            // Start is looked at three times: as the popup first opens, when it is opened again as
            // "main", and through the info popup.
            foreach (var moment in (EventPhase[])[EventPhase.Teaser, EventPhase.Start, EventPhase.End])
            {
                RecurringEventCheats.SetEventTime(id, moment);
                var handler = CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(id)!;
                // At End no popup is opened by hand: HolesOf waits until one has come up by
                // itself.
                if (moment != EventPhase.End)
                {
                    HastyHandsTests.Sweep(game, "home");
                    handler.OpenPopup();
                }
                holes.AddRange(HolesOf(game, $"{name} {moment}"));
                HastyHandsTests.Sweep(game, "home");
                if (moment != EventPhase.Start)
                    continue;
                handler.OpenPopup();
                holes.AddRange(HolesOf(game, $"{name} main"));
                HastyHandsTests.Sweep(game, "home");
                PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(handler), handler.Content.InfoPopup);
                holes.AddRange(HolesOf(game, $"{name} info"));
                HastyHandsTests.Sweep(game, "home");
            }
        }
        Assert.Empty(holes);
    }

    /// <summary>
    /// Needs a popup that is open or on its way, as it waits for one. Spare is matched by the end
    /// of the path, so "/AmountText" excuses a hole in any popup whose path ends that way. The
    /// query is lazy, but the callers read it at once with AddRange, before Sweep runs.
    /// </summary>
    private static IEnumerable<string> HolesOf(HeadlessGame game, string name)
    {
        game.RunUntil(() => game.AcceptsInput && game.PopupName != "none");
        game.RunFor(1);
        return Sight
            .Holes(PopupManager.FindTopLayerPopup<BasePopup>()!.Node)
            .Where(hole => !Spare.Any(hole.EndsWith))
            .Distinct()
            .Select(hole => $"{name}: {hole}\n");
    }
}
