using SkiaSharp;
using Tests.BoardWeeksTests;

namespace Tests.EngineTests;

/// <summary>A window draws only what has changed; each frame of these plays is also drawn whole and must look the same.</summary>
public sealed class PartialDrawingTests
{
    [Theory]
    [InlineData("start; compare; tap EnergyPanel/Pill; step 0.5; key Escape; step 0.5; drag 1,5 2,5; step 1")]
    [InlineData("start; set Coin 1000; makeover 1 4; tap HomeButton; step 2; compare; tap TaskButton; step 0.5; tap PayButton; step 3")]
    [InlineData("start; equip 9 1; cheat SkipIntroductions; close; start; tap HomeButton; step 3; compare; tap PrizeWheelIcon; step 3")]
    public void EveryFrameShowsTheSceneAsItIs(string play)
    {
        using var game = new HeadlessGame();
        new GameScript(game, TextWriter.Null).Play(play);
    }

    [Fact]
    public void SoDoesAChestThatOpens()
    {
        using var game = new HeadlessGame().Start();
        using var comparison = new RenderingComparison(game);
        new GrantedRewards(Enumerable.Range(1, 4).Select(level => RewardEntry.CreateItem(11, level, 1))).ShowThenFly(
            new() { ChestFigureName = "gift-box" }
        );
        game.RunFor(4);
        Assert.InRange(comparison.ComparisonCount, 20, 100);
    }

    [Fact]
    public void SoDoesAnEventsBoard()
    {
        using var game = new EventPlay();
        using var comparison = new RenderingComparison(game);
        game.Enter();
    }

    /// <summary>A window keeps what lies there as a picture of its own.</summary>
    [Fact]
    public void WhatHappensBehindAVeilIsSeenThroughIt()
    {
        using var bench = new HeadlessEngine();
        var screen = Probe.NewScreen();
        Lamp(screen, 0, 100);
        var (left, right) = (Lamp(screen, -200, 300), Lamp(screen, 200, 300));
        var veil = Lamp(screen, 0, 5000);
        veil.Color = Color.Black.WithAlpha(0.3f);
        using var comparison = new RenderingComparison(bench);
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
            bench.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
        Assert.Equal(events.Length, comparison.ComparisonCount);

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
        using var game = new HeadlessGame().Start();
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        game.RunFor(3);
        var (size, stage) = (new SKSizeI(435, 942), new IncrementalRenderer());
        game.FrameCompleted += () => stage.DetectChanges(size, SKRect.Create(size));
        var friend = Node.Root.GetComponentsInChildren<CharacterFigureController>(activeOnly: true).Single().Figure;
        Assert.True(Moves());

        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        game.RunFor(2);
        Assert.False(Moves());
        var gesture = friend.PlayClipToEnd(friend.Data!.ClipsByName.Values.First(clip => clip.Duration is > 0 and < 5).Name, track: 1);
        game.RunUntil(() => gesture.IsCompleted, 10);

        game.RunFor(1);
        PopupManager.FindActivePopup()!.OnCloseClicked();
        game.RunFor(2);
        Assert.True(Moves());

        bool Moves()
        {
            var before = friend.GetPlayback()!.PlayedSeconds;
            game.RunFor(0.5f);
            return friend.GetPlayback()!.PlayedSeconds > before;
        }
    }

    /// <summary>A graphics card draws in a few large areas, in which not everything has changed.</summary>
    [Theory]
    [InlineData("-400 -400, 0 -400, 400 -400, -400 0, 0 0, 400 0, -400 400, 0 400, 400 400")]
    [InlineData("-400 0, -400 130, -270 0")]
    [InlineData("-400 0, -400 130, -270 130")]
    [InlineData("-400 0, -270 0, -270 130")]
    public void SmallChangesLeaveTheRestOfThePictureWhole(string places)
    {
        using var game = new HeadlessGame().Start();
        var screen = Probe.NewScreen();
        var lamps = places
            .Split(", ")
            .Select(place => place.Split(' '))
            .Select(at => Lamp(screen, int.Parse(at[0]), 60, int.Parse(at[1])))
            .ToList();
        game.RunFor(1);
        var (size, stage) = (new SKSizeI(435, 942), new IncrementalRenderer());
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
            stage.DetectChanges(size, SKRect.Create(size));
            foreach (var area in stage.Damage.GetDamagedAreas())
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
            return image.EncodePng();
        }
    }

    /// <summary>What an opaque picture hides is not drawn. Each one lies in a crowd of stars, and is wide, narrow, low or large.</summary>
    [Fact]
    public void NoArtHidesWhatShinesThroughIt()
    {
        using var bench = new HeadlessEngine();
        var screen = Probe.NewScreen();
        for (var i = 0; i < 70; i++)
            new Node("Star", screen) { Size = new(150), Position = new(160 * (i % 7 - 3), 230 * (i / 7 - 4.5f)) }
                .AddComponent<Picture>()
                .Sprite = Sprite.Get("star");
        var pictures = new Vector2[] { new(1000, 400), new(200, 900), new(500, 160), new(400, 400) }
            .Select((size, i) => new Node("Picture", screen) { Size = size, Position = new(0, 580 * (i - 1.5f)) }.AddComponent<Picture>())
            .ToList();
        using var comparison = new RenderingComparison(bench);
        var arts = Directory
            .GetFiles(Path.Combine(Assets.ArtFolder, "ui"), "*.svg")
            .Where(path => File.ReadAllText(path).Contains("data-slice"));
        foreach (var (i, art) in arts.Select(path => Path.GetFileNameWithoutExtension(path)).Order().Index())
        {
            // Corners may also be so large that there is no room for them.
            pictures.ForEach(picture => (picture.Sprite, picture.SliceScale) = (Sprite.Get(art), i % 2 == 0 ? 1 : 4));
            bench.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
        Assert.True(comparison.ComparisonCount > 20);
    }

    /// <summary>Its edges pass through every part of a pixel, and so through the last one of a tile.</summary>
    [Fact]
    public void ALargePictureThatMovesHidesNothingBesideIt()
    {
        using var bench = new HeadlessEngine();
        var screen = Probe.NewScreen();
        Lamp(screen, -100, 300, -300);
        Lamp(screen, 300, 300, 100);
        var map = Lamp(screen, 0, 700);
        map.Color = Color.Black;
        using var comparison = new RenderingComparison(bench);
        for (var way = 0; way < 160; way += 2)
        {
            map.Node.Position = new(-way, way);
            bench.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
    }

    /// <summary>Foam stays where the sponge was, however the sponge turns.</summary>
    [Fact]
    public void SparksLeftBehindStandStillWhileTheirNodeTurns()
    {
        using var bench = new HeadlessEngine();
        var sparks = new Node("Sparks", Probe.NewScreen()).AddComponent<Particles>(made =>
        {
            (made.Sprites, made.Burst, made.WorldSpace) = ([Sprite.Get("cell-light-square")], 1, true);
            (made.Lifetime, made.Speed, made.Radius, made.ParticleSize) = (new(9, 9), new(0, 0), new(0, 0), new(40, 40));
        });
        bench.RunFrames(2);
        sparks.Node.Position = new(400, 0);
        using var comparison = new RenderingComparison(bench);
        for (var degrees = 0; degrees < 90; degrees++)
        {
            sparks.Node.Rotation = degrees;
            bench.RunFrames();
            Assert.True(comparison.ShownPixels.GetPixel(0, 0) != comparison.ShownPixels.GetPixel(217, 471), $"it has left at {degrees}°");
        }
    }

    [Fact]
    public void AWindowMayShrinkAtAnyMoment()
    {
        using var game = new HeadlessGame().Start();
        var stage = new IncrementalRenderer();
        foreach (var size in new SKSizeI[] { new(1400, 1200), new(435, 942), new(200, 400) })
        {
            stage.DetectChanges(size, SKRectI.Round(SKRect.Create(size).FitShapeInside(Screen.Width, Screen.Height)));
            Assert.Equal(1, stage.Damage.DamagedShare);
            stage.Damage.Clear();
        }
    }

    private static Picture Lamp(Node screen, float x, float size, float y = 0)
    {
        var lamp = new Node("Lamp", screen) { Size = new Vector2(size), Position = new Vector2(x, y) }.AddComponent<Picture>();
        lamp.Solid = true;
        return lamp;
    }
}
