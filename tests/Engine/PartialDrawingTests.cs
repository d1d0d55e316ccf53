/*
 * Plays scenes and checks that redrawing just the changed areas gives the right picture. Many
 * tests attach a RenderingComparison to an engine and then only run frames, since the comparison
 * works alongside them until it is disposed. Others drive an IncrementalRenderer by hand:
 * DetectChanges marks tiles, the marked areas are drawn, and the marks are cleared before the next
 * round. Scenes without the game are built from plain squares, where the order of creation decides
 * what lies in front.
 */
using SkiaSharp;
using Tests.BoardWeeksTests;

namespace Tests.EngineTests;

/// <summary>A window redraws only the areas that have changed. Most tests compare the result with a full drawing.</summary>
public sealed class PartialDrawingTests
{
    /// <summary>After the command "compare", the test fails if partial and full drawing differ.</summary>
    [Theory]
    // A popup opens and closes, and two items are merged.
    [InlineData("start; compare; tap EnergyPanel/Pill; step 0.5; key Escape; step 0.5; drag 1,5 2,5; step 1")]
    // The player pays for a makeover.
    [InlineData("start; set Coin 1000; makeover 1 4; tap HomeButton; step 2; compare; tap TaskButton; step 0.5; tap PayButton; step 3")]
    // The prize wheel opens.
    [InlineData("start; equip 9 1; cheat SkipIntroductions; close; start; tap HomeButton; step 3; compare; tap PrizeWheelIcon; step 3")]
    public void PartialDrawingLooksLikeFullDrawingInTheGame(string script)
    {
        // The script attaches the comparison itself through its "compare" command, so the steps
        // before that command are not compared.
        using var game = new HeadlessGame();
        new GameScriptRunner(game, TextWriter.Null).RunCommands(script);
    }

    [Fact]
    public void PartialDrawingLooksLikeFullDrawingWhileAChestOpens()
    {
        using var game = new HeadlessGame().Start();
        using var comparison = FailIfPartialAndFullDrawingDiffer(game);
        new GrantedRewards(Enumerable.Range(1, 4).Select(level => RewardEntry.CreateForItem(ItemCodes.MakeupSetId, level, 1))).ShowThenFly(
            new() { ChestArtName = "gift-box" }
        );
        const int ComparisonsUntilChestIsOpen = 30;
        game.RunFrames(ComparisonsUntilChestIsOpen * RenderingComparison.FramesBetweenComparisons);
        // Guards against a comparison that never ran, which would let the test pass without
        // checking anything.
        Assert.Equal(ComparisonsUntilChestIsOpen, comparison.ComparisonCount);
    }

    [Fact]
    public void PartialDrawingLooksLikeFullDrawingOnAnEventBoard()
    {
        using var game = new BoardWeekTestGame();
        // Locals declared with "using" are disposed in reverse order, so the comparison ends
        // before the game it watches.
        using var comparison = FailIfPartialAndFullDrawingDiffer(game);
        game.OpenEventBoard();
    }

    /// <summary>The area behind an overlay (a picture that dims the screen) is cached.</summary>
    [Fact]
    public void ChangesBehindATransparentScreenOverlayAreVisible()
    {
        using var bench = new HeadlessEngine();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        CreateSquarePicture(screen, 0, 100);
        var (left, right) = (CreateSquarePicture(screen, -200, 300), CreateSquarePicture(screen, 200, 300));
        // Created last, so it lies in front of the three squares, and with a size of 5000 it
        // reaches far beyond them.
        var overlay = CreateSquarePicture(screen, 0, 5000);
        overlay.Color = Color.Black.WithAlpha(0.3f);
        using var comparison = FailIfPartialAndFullDrawingDiffer(bench);
        // The order matters, as each change builds on the one before. The left square is first
        // brought in front of the overlay and later put behind it again. It is finally destroyed
        // while the overlay is off, so a cached background from before would still show it once
        // the overlay returns.
        Action[] changes =
        [
            () => left.Node.Position = new Vector2(-300, 0),
            () => right.Color = Color.Black,
            () => Place(left, 400, inFront: true),
            () => overlay.Alpha = 0.5f,
            () => Place(left, -400, inFront: false),
            right.Node.Destroy,
            () => overlay.Node.SetActive(false),
            left.Node.Destroy,
            () => overlay.Node.SetActive(true),
        ];
        foreach (var change in changes)
        {
            change();
            bench.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
        // One comparison per change, nine in total. A different count would mean that changes were
        // skipped or compared together.
        Assert.Equal(changes.Length, comparison.ComparisonCount);

        static void Place(Picture square, float y, bool inFront)
        {
            square.Node.Position = new Vector2(0, y);
            if (inFront)
                square.Node.MoveToFront();
            else
                square.Node.MoveToBack();
        }
    }

    /// <summary>Behind the overlay of a popup, looping animations stop.</summary>
    [Fact]
    public void TheCharacterDoesNotMoveWhileAPopupIsOpenButCompletesAnAwaitedAnimation()
    {
        using var game = new HeadlessGame().Start();
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        game.RunFor(3);
        // Has to be attached before the first check, because the later ones depend on what the
        // renderer has found out about hidden figures.
        RenderLikeAWindow();
        var character = Node.Root.GetComponentsInChildren<AnimatedCharacterController>(activeOnly: true).Single().Figure;
        Assert.True(IsMoving());

        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        game.RunFor(2);
        Assert.False(IsMoving());
        const int MaxClipSeconds = 5;
        // A clip without length would complete at once and prove nothing. One below 5 seconds fits
        // well within the 10 seconds allowed for waiting.
        var shortClip = character.Data!.ClipsByName.Values.First(clip => clip.Duration is > 0 and < MaxClipSeconds);
        // Started while the popup is still open, so it has to run to its end although the looping
        // animation stands still.
        var awaitedAnimation = character.PlayClipToEnd(shortClip.Name, track: 1);
        game.RunUntil(() => awaitedAnimation.IsCompleted, 2 * MaxClipSeconds);

        game.RunFor(1);
        PopupManager.FindActivePopup()!.OnCloseClicked();
        game.RunFor(2);
        Assert.True(IsMoving());

        // Only a renderer detects which figures are hidden.
        void RenderLikeAWindow()
        {
            // The handler holds on to this one renderer, so each frame is compared with the state
            // of the frame before. Detecting changes is enough here, and nothing is drawn.
            var (size, renderer) = (new SKSizeI(435, 942), new IncrementalRenderer());
            game.FrameCompleted += () => renderer.DetectChanges(size, SKRect.Create(size));
        }

        // Asking takes half a second of game time, because the answer is whether the playback
        // position has grown in between.
        bool IsMoving()
        {
            var before = character.GetPlayback()!.PlayedSeconds;
            game.RunFor(0.5f);
            return character.GetPlayback()!.PlayedSeconds > before;
        }
    }

    /// <summary>The changed areas are combined into a few larger ones, which also contain unchanged parts.</summary>
    [Theory]
    [InlineData("nine squares in a grid", "-400 -400, 0 -400, 400 -400, -400 0, 0 0, 400 0, -400 400, 0 400, 400 400")]
    [InlineData("three squares without the upper right one", "-400 0, -400 130, -270 0")]
    [InlineData("three squares without the lower right one", "-400 0, -400 130, -270 130")]
    [InlineData("three squares without the upper left one", "-400 0, -270 0, -270 130")]
    public void ChangingAndRestoringSmallAreasLeavesTheWholePictureUnchanged(string arrangement, string positions)
    {
        using var game = new HeadlessGame().Start();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        // Each pair is x and y, so "-400 130" becomes a square of 60 at x = -400 and y = 130.
        // Neighbours 130 apart leave a gap of 70. In the arrangements of three, a rectangle around
        // the squares also contains the empty fourth corner.
        var squares = positions
            .Split(", ")
            .Select(place => place.Split(' '))
            .Select(at => CreateSquarePicture(screen, int.Parse(at[0]), 60, int.Parse(at[1])))
            .ToList();
        game.RunFor(1);
        var (size, renderer) = (new SKSizeI(435, 942), new IncrementalRenderer());
        using var window = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        // The new renderer has drawn nothing yet, so this first pass fills the surface that the
        // later passes change in part.
        DrawChangedAreas();
        var before = EncodePixels();
        squares.ForEach(square => square.Color = Color.Black);
        DrawChangedAreas();
        // White has to be the colour a new picture starts with, since the squares are given none
        // when they are created. Otherwise the last picture could not equal the first.
        squares.ForEach(square => square.Color = Color.White);
        DrawChangedAreas();
        Assert.True(before.SequenceEqual(EncodePixels()), arrangement);

        // The surface keeps its pixels between calls, so anything missed or drawn wrongly stays
        // visible in the final check. The renderer draws once per area with the canvas clipped to
        // it. Clearing the tiles at the end keeps old areas out of the next round.
        void DrawChangedAreas()
        {
            renderer.DetectChanges(size, SKRect.Create(size));
            foreach (var area in renderer.ScreenTilesToRedraw.GetAreasToRedraw())
            {
                window.Canvas.Save();
                window.Canvas.ClipRect(area);
                renderer.Draw(window.Canvas);
                window.Canvas.Restore();
            }
            renderer.ScreenTilesToRedraw.Clear();
        }
        // PNG loses no pixel data, so equal bytes mean equal pictures.
        byte[] EncodePixels()
        {
            using var image = window.Snapshot();
            return image.EncodePng();
        }
    }

    /// <summary>Nodes behind an opaque picture are not drawn.</summary>
    [Fact]
    public void NodesBehindTheTransparentPartsOfAPictureAreDrawn()
    {
        using var bench = new HeadlessEngine();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        // The stars have to be created before the pictures to lie behind them. Only then does a
        // star that is wrongly left out show up as a difference.
        FillScreenWithStars();
        var pictures = CreatePicturesInFrontOfStars();
        using var comparison = FailIfPartialAndFullDrawingDiffer(bench);
        // The pictures are reused for each sprite. Even positions in the list get scale 1 and odd
        // ones scale 4, so a sprite is tested with one of the two scales.
        foreach (var (i, art) in FindSpritesThatStretchInTheMiddle().Index())
        {
            // With a scale of 4, the corners are larger than the picture.
            pictures.ForEach(picture => (picture.Sprite, picture.SliceScale) = (Sprite.Get(art), i % 2 == 0 ? 1 : 4));
            bench.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
        const int MinSpriteCount = 20;
        // If no sprite had been found, the loop would have compared nothing, and this line makes
        // that a failure.
        Assert.True(comparison.ComparisonCount > MinSpriteCount);

        void FillScreenWithStars()
        {
            // Seven columns and ten rows. The integer division i / 7 gives the row, so star 0 is
            // at (-480, -1035) and star 69 at (480, 1035).
            for (var i = 0; i < 70; i++)
                new Node("Star", screen) { Size = new(150), Position = new(160 * (i % 7 - 3), 230 * (i / 7 - 4.5f)) }
                    .AddComponent<Picture>()
                    .Sprite = Sprite.Get("star");
        }

        // The four sizes are wide, tall, low and square. They are stacked 580 apart around the
        // middle, at y = -870, -290, 290 and 870.
        List<Picture> CreatePicturesInFrontOfStars() =>
            [
                .. new Vector2[] { new(1000, 400), new(200, 900), new(500, 160), new(400, 400) }.Select(
                    (size, i) => new Node("Picture", screen) { Size = size, Position = new(0, 580 * (i - 1.5f)) }.AddComponent<Picture>()
                ),
            ];

        // Sorting makes the sequence independent of the file system, and with it the scale that
        // each sprite is tested with.
        static IEnumerable<string> FindSpritesThatStretchInTheMiddle() =>
            Directory
                .GetFiles(Path.Combine(Assets.ArtFolder, "ui"), "*.svg")
                .Where(path => File.ReadAllText(path).Contains("data-slice"))
                .Select(path => Path.GetFileNameWithoutExtension(path))
                .Order();
    }

    /// <summary>The edges of a moving picture often cover only a part of a pixel.</summary>
    [Fact]
    public void NodesBesideALargeMovingPictureAreDrawn()
    {
        using var bench = new HeadlessEngine();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        CreateSquarePicture(screen, -100, 300, -300);
        CreateSquarePicture(screen, 300, 300, 100);
        // It covers -350 to 350 and lies in front of both smaller squares, which stick out by 100
        // on one side: the second ends at 300 + 150 = 450. Each step of the loop uncovers 2 more
        // of them.
        var largePicture = CreateSquarePicture(screen, 0, 700);
        largePicture.Color = Color.Black;
        using var comparison = FailIfPartialAndFullDrawingDiffer(bench);
        for (var distance = 0; distance < 160; distance += 2)
        {
            largePicture.Node.Position = new(-distance, distance);
            bench.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
    }

    /// <summary>For example, foam stays in place when the sponge turns.</summary>
    [Fact]
    public void ParticlesInWorldSpaceDoNotMoveWhenTheirNodeRotates()
    {
        using var bench = new HeadlessEngine();
        // A single particle without speed or radius stays exactly where it was created. Its
        // lifetime of 9 seconds has to outlast the frames below.
        var particles = new Node("Sparks", ComponentCallRecorder.CreateScreenRoot()).AddComponent<Particles>(component =>
        {
            (component.Sprites, component.Burst, component.WorldSpace) = ([Sprite.Get("cell-light-square")], 1, true);
            (component.Lifetime, component.Speed, component.Radius, component.ParticleSize) = (
                new(9, 9),
                new(0, 0),
                new(0, 0),
                new(40, 40)
            );
        });
        // The particle has to exist before the node moves, or it would be created 400 to the
        // right.
        bench.RunFrames(2);
        // The particle was created in the middle of the screen, and stays there when its node moves to the right.
        particles.Node.Position = new(400, 0);
        using var comparison = FailIfPartialAndFullDrawingDiffer(bench);
        for (var degrees = 0; degrees < 90; degrees++)
        {
            particles.Node.Rotation = degrees;
            bench.RunFrames();
            var pixels = comparison.IncrementallyDrawnPixels;
            // The corner serves as the background colour, so nothing may be drawn there.
            var background = pixels.GetPixel(0, 0);
            var middleOfScreen = pixels.GetPixel(pixels.Width / 2, pixels.Height / 2);
            Assert.True(middleOfScreen != background, $"The particle has moved at {degrees}°");
        }
    }

    [Fact]
    public void AResizedWindowIsDrawnCompletely()
    {
        using var game = new HeadlessGame().Start();
        // The same renderer goes through the three sizes, so the second and third are real changes
        // of size for it and not first drawings.
        var renderer = new IncrementalRenderer();
        foreach (var size in new SKSizeI[] { new(1400, 1200), new(435, 942), new(200, 400) })
        {
            renderer.DetectChanges(size, SKRectI.Round(SKRect.Create(size).FitRectWithAspectRatio(Screen.Width, Screen.Height)));
            Assert.Equal(1, renderer.ScreenTilesToRedraw.FractionToRedraw);
            // Without this, tiles still marked from the previous size could make the next check
            // pass.
            renderer.ScreenTilesToRedraw.Clear();
        }
    }

    /// <summary>Compares both drawings until the result is disposed.</summary>
    private static RenderingComparison FailIfPartialAndFullDrawingDiffer(HeadlessEngine engine) => new(engine);

    private static Picture CreateSquarePicture(Node screen, float x, float size, float y = 0)
    {
        var square = new Node("Square", screen) { Size = new Vector2(size), Position = new Vector2(x, y) }.AddComponent<Picture>();
        // The node has no sprite, so the area is filled with the picture's colour instead.
        square.Solid = true;
        return square;
    }
}
