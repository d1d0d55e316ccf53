using SkiaSharp;
using Tests.BoardEventsTests;
using VevazAzovaz.RewardFx;

namespace Tests.EngineTests;

/// <summary>A window draws only what has changed; each frame of these plays is also drawn whole and must look the same.</summary>
public sealed class PartialDrawingTests
{
    [Theory]
    [InlineData("start; compare; tap EnergyPanelBackground/Pill; step 0.5; key Escape; step 0.5; drag 1,5 2,5; step 1")]
    [InlineData(
        "start; set Coin 1000; makeover 1 4; tap HomeButton; step 2; compare; tap TaskButton; step 0.5; tap TaskDoneButton; step 3"
    )]
    [InlineData("start; equip 9 1; cheat SkipIntroductions; close; start; tap HomeButton; step 3; compare; tap PrizeWheelIcon; step 3")]
    public void EveryFrameShowsTheSceneAsItIs(string play)
    {
        using var game = new PlayedGame();
        new Script(game, TextWriter.Null).Play(play);
    }

    [Fact]
    public void SoDoesAChestThatOpens()
    {
        using var game = new PlayedGame().Start();
        using var comparison = new Comparison(game);
        RewardsShowAreaPresenter.Open(
            new()
            {
                Rewards = [.. Enumerable.Range(1, 4).Select(level => Prize.Item(11, level, 1))],
                AnimationInfo = new(MainAnimationType.GiftBox, HeaderAnimationType.Red),
            }
        );
        game.Step(4);
        Assert.InRange(comparison.Compared, 20, 100);
    }

    [Fact]
    public void SoDoesAnEventsBoard()
    {
        using var game = new EventPlay();
        using var comparison = new Comparison(game);
        game.Enter();
    }

    /// <summary>A window keeps what lies there as a picture of its own.</summary>
    [Fact]
    public void WhatHappensBehindAVeilIsSeenThroughIt()
    {
        using var bench = new Bench();
        var screen = Probe.NewScreen();
        Lamp(screen, 0, 100);
        var (left, right) = (Lamp(screen, -200, 300), Lamp(screen, 200, 300));
        var veil = Lamp(screen, 0, 5000);
        veil.Color = Color.Black.WithAlpha(0.3f);
        using var comparison = new Comparison(bench);
        Action[] events =
        [
            () => left.Node.Position = new Vector2(-300, 0),
            () => right.Color = Color.Black,
            () => Place(left, 400, inFront: true),
            () => veil.Alpha = 0.5f,
            () => Place(left, -400, inFront: false),
            right.Node.Destroy,
            () => veil.Node.SetActive(false),
            left.Node.Destroy,
            () => veil.Node.SetActive(true),
        ];
        foreach (var happen in events)
        {
            happen();
            bench.Frames(Comparison.FramesBetween);
        }
        Assert.Equal(events.Length, comparison.Compared);

        static void Place(Picture lamp, float y, bool inFront)
        {
            lamp.Node.Position = new Vector2(0, y);
            if (inFront)
                lamp.Node.MoveToFront();
            else
                lamp.Node.MoveToBack();
        }
    }

    [Fact]
    public void BehindAPopupSheStandsStillButEndsWhatSomebodyWaitsFor()
    {
        using var game = new PlayedGame().Start();
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        game.Step(3);
        var (size, stage) = (new SKSizeI(435, 942), new Stage());
        game.AfterFrame += () => stage.LayOut(size, SKRect.Create(size));
        var friend = Node.Root.GetAllInChildren<SpineCharacterItemController>(activeOnly: true).Single().SkeletonGraphic;
        Assert.True(Moves());

        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        game.Step(2);
        Assert.False(Moves());
        var gesture = friend.PlayOnce(friend.Data!.Clips.Values.First(clip => clip.Duration is > 0 and < 5).Name, track: 1);
        game.StepUntil(() => gesture.IsCompleted, 10);

        game.Step(1);
        PopupManager.GetActivePopup()!.ClosePopupClick();
        game.Step(2);
        Assert.True(Moves());

        bool Moves()
        {
            var before = friend.Current()!.Time;
            game.Step(0.5f);
            return friend.Current()!.Time > before;
        }
    }

    /// <summary>A graphics card draws in a few large areas, in which not everything has changed.</summary>
    [Fact]
    public void ManySmallChangesLeaveTheRestOfThePictureWhole()
    {
        using var game = new PlayedGame().Start();
        var screen = Probe.NewScreen();
        var lamps = Enumerable.Range(0, 9).Select(i => Lamp(screen, 400 * (i % 3 - 1), 60, 400 * (i / 3 - 1))).ToList();
        game.Step(1);
        var (size, stage) = (new SKSizeI(435, 942), new Stage());
        using var kept = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        Show();
        var before = Pixels();
        lamps.ForEach(lamp => lamp.Color = Color.Black);
        Show();
        lamps.ForEach(lamp => lamp.Color = Color.White);
        Show();
        Assert.Equal(before, Pixels());

        void Show()
        {
            stage.LayOut(size, SKRect.Create(size));
            foreach (var area in stage.Damage.Areas())
            {
                kept.Canvas.Save();
                kept.Canvas.ClipRect(area);
                stage.Draw(kept.Canvas);
                kept.Canvas.Restore();
            }
            stage.Damage.Clear();
        }
        byte[] Pixels()
        {
            using var image = kept.Snapshot();
            return image.ToPng();
        }
    }

    [Fact]
    public void AWindowMayShrinkAtAnyMoment()
    {
        using var game = new PlayedGame().Start();
        var stage = new Stage();
        foreach (var size in new SKSizeI[] { new(1400, 1200), new(435, 942), new(200, 400) })
        {
            stage.LayOut(size, SKRectI.Round(SKRect.Create(size).Fit(Screen.Width, Screen.Height)));
            Assert.Equal(1, stage.Damage.Share);
            stage.Damage.Clear();
        }
    }

    private static Picture Lamp(Node screen, float x, float size, float y = 0)
    {
        var lamp = new Node("Lamp", screen) { Size = new Vector2(size), Position = new Vector2(x, y) }.Add<Picture>();
        lamp.Solid = true;
        return lamp;
    }
}
