using Tests.PopupsTests;
using Tests.RecurringEventsTests;

namespace Tests.FeaturesTests;

/// <summary>Rules for the screens and popups of all features.</summary>
public sealed class FeatureScreenTests
{
    /// <summary>Parts that may be empty: the amount of a single reward, a line that only some popups use, a slot for a later reward.</summary>
    private static readonly string[] PartsThatMayBeEmpty =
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

    /// <summary>Compares icons, counters, customers and the event's popup before and after the restart.</summary>
    [Theory]
    [MemberData(nameof(Features))]
    public void AfterARestartTheScreensLookTheSame(string name)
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
        // Some events grant pending rewards when their popup opens.
        OpenPopup();
        game.BeQuiet();
        var home = GetVisibleParts();
        GoToBoard();
        var board = GetVisibleParts();

        game.Restart();
        game.BeQuiet();
        GoToBoard();
        Assert.Equal(board, GetVisibleParts());
        game.ComeHome();
        Assert.Equal(home, GetVisibleParts());

        void GoToBoard()
        {
            if (game.ScreenName == "home")
                game.GoToBoard();
        }

        List<string> GetVisibleParts()
        {
            game.RunFor(5);
            var seen = Sight.Of(Node.Root);
            if (game.ScreenName == "home" && OpenPopup())
            {
                seen.AddRange(Sight.Of(PopupManager.FindTopLayerPopup<BasePopup>()!.Node));
                game.BeQuiet();
            }
            // Ripples on the water appear at random.
            seen.RemoveAll(part => part.Contains("pool/ripple"));
            return seen;
        }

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
        List<string> emptyParts = [];
        foreach (var (name, open) in tour)
        {
            open();
            emptyParts.AddRange(FindEmptyParts(game, name));
            HastyHandsTests.Sweep(game, place);
        }
        Assert.Empty(emptyParts);
    }

    [Fact]
    public void NoPopupOfAnEventLeavesATextOrAPictureEmpty()
    {
        using var game = new HeadlessGame();
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        List<string> emptyParts = [];
        foreach (var (name, (id, _)) in TimedEvent.Turns)
        {
            foreach (var phase in (EventPhase[])[EventPhase.Teaser, EventPhase.Start, EventPhase.End])
            {
                RecurringEventCheats.SetEventTime(id, phase);
                var handler = CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(id)!;
                if (phase != EventPhase.End)
                {
                    HastyHandsTests.Sweep(game, "home");
                    handler.OpenPopup();
                }
                emptyParts.AddRange(FindEmptyParts(game, $"{name} {phase}"));
                HastyHandsTests.Sweep(game, "home");
                if (phase != EventPhase.Start)
                    continue;
                handler.OpenPopup();
                emptyParts.AddRange(FindEmptyParts(game, $"{name} main"));
                HastyHandsTests.Sweep(game, "home");
                PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(handler), handler.Content.InfoPopup);
                emptyParts.AddRange(FindEmptyParts(game, $"{name} info"));
                HastyHandsTests.Sweep(game, "home");
            }
        }
        Assert.Empty(emptyParts);
    }

    private static IEnumerable<string> FindEmptyParts(HeadlessGame game, string name)
    {
        game.RunUntil(() => game.AcceptsInput && game.PopupName != "none");
        game.RunFor(1);
        return Sight
            .Holes(PopupManager.FindTopLayerPopup<BasePopup>()!.Node)
            .Where(part => !PartsThatMayBeEmpty.Any(part.EndsWith))
            .Distinct()
            .Select(part => $"{name}: {part}\n");
    }
}
