/*
 * Runs the game without a window and checks that redrawing only changed areas gives the same
 * picture as drawing everything. Three tests leave the comparison to RenderingComparison or to the
 * script command "compare", which check while the game runs. The others use an IncrementalRenderer
 * themselves: DetectChanges marks the tiles to redraw, the test draws or inspects them, and Clear
 * has to follow before the next round.
 */
using SkiaSharp;
using Tests.BoardWeeksTests;

namespace Tests.ScreensTests;

/// <summary>A window redraws only the areas that have changed. Most tests compare the result with a full drawing.</summary>
public sealed class PartialDrawingInGameTests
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
        using var game = new HeadlessGame();
        // The commands run from left to right, so those before "compare" only prepare the scene
        // and are not compared.
        new GameScriptRunner(game, TextWriter.Null).RunCommands(script);
    }

    [Fact]
    public void PartialDrawingLooksLikeFullDrawingWhileAChestOpens()
    {
        using var game = new HeadlessGame().Start();
        // Declared after the game and therefore disposed before it, so the comparison never
        // outlives the game it watches.
        using var comparison = FailIfPartialAndFullDrawingDiffer(game);
        new GrantedRewards(Enumerable.Range(1, 4).Select(level => RewardEntry.CreateForItem(ItemCodes.MakeupSetId, level, 1))).ShowThenFly(
            new() { ChestArtName = "gift-box" }
        );
        const int ComparisonsUntilChestIsOpen = 30;
        game.RunFrames(ComparisonsUntilChestIsOpen * RenderingComparison.FramesBetweenComparisons);
        // An exact count proves that the comparisons really took place; a comparison that never
        // ran would find no difference either.
        Assert.Equal(ComparisonsUntilChestIsOpen, comparison.ComparisonCount);
    }

    [Fact]
    public void PartialDrawingLooksLikeFullDrawingOnAnEventBoard()
    {
        using var game = new BoardWeekTestGame();
        using var comparison = FailIfPartialAndFullDrawingDiffer(game);
        game.OpenEventBoard();
    }

    /// <summary>Behind the overlay of a popup, looping animations stop.</summary>
    [Fact]
    public void TheCharacterDoesNotMoveWhileAPopupIsOpenButCompletesAnAwaitedAnimation()
    {
        using var game = new HeadlessGame().Start();
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        game.RunFor(3);
        RenderLikeAWindow();
        var character = Node.Root.GetComponentsInChildren<AnimatedCharacterController>(activeOnly: true).Single().Figure;
        Assert.True(IsMoving());

        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        game.RunFor(2);
        Assert.False(IsMoving());
        const int MaxClipSeconds = 5;
        // The clip must have a length, or there would be nothing to wait for, and it must be short
        // enough to end well within the ten seconds allowed below.
        var shortClip = character.Data!.ClipsByName.Values.First(clip => clip.Duration is > 0 and < MaxClipSeconds);
        var awaitedAnimation = character.PlayClipToEnd(shortClip.Name, track: 1);
        game.RunUntil(() => awaitedAnimation.IsCompleted, 2 * MaxClipSeconds);

        game.RunFor(1);
        PopupManager.FindActivePopup()!.OnCloseClicked();
        game.RunFor(2);
        Assert.True(IsMoving());

        // Only a renderer detects which figures are hidden.
        void RenderLikeAWindow()
        {
            var (size, renderer) = (new SKSizeI(435, 942), new IncrementalRenderer());
            // Looks for changes after each completed frame, as the figure is paused only once the
            // renderer has found it hidden.
            game.FrameCompleted += () => renderer.DetectChanges(size, SKRect.Create(size));
        }

        // Compares the playback time before and after half a second. Each call therefore moves the
        // game on by that time.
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
        var screen = new Node("Screen").AddComponent<ScreenSpaceRoot>().Node;
        // Each pair is the x and y position of a square with a side of 60. Squares at -400 and
        // -270 are 130 apart, which leaves a gap of 70 between them.
        var squares = positions
            .Split(", ")
            .Select(place => place.Split(' '))
            .Select(at => new Node("Square", screen) { Size = new(60), Position = new(int.Parse(at[0]), int.Parse(at[1])) })
            .Select(node => node.AddComponent<Picture>(picture => picture.Solid = true))
            .ToList();
        game.RunFor(1);
        var (size, renderer) = (new SKSizeI(435, 942), new IncrementalRenderer());
        using var window = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        // The first drawing fills the empty surface and provides the picture that the last one
        // must match.
        DrawChangedAreas();
        var before = EncodePixels();
        squares.ForEach(square => square.Color = Color.Black);
        DrawChangedAreas();
        // White is the color the squares had at first, so the picture must return to its first
        // state.
        squares.ForEach(square => square.Color = Color.White);
        DrawChangedAreas();
        Assert.True(before.SequenceEqual(EncodePixels()), arrangement);

        // Clipping keeps each drawing inside its area, so a part that was wrongly left out stays
        // visibly outdated. Without Clear at the end, the next call would redraw the old areas too
        // and could hide such a gap.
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
        byte[] EncodePixels()
        {
            // PNG keeps every pixel exactly, so equal bytes mean equal pictures.
            using var image = window.Snapshot();
            return image.EncodePng();
        }
    }

    [Fact]
    public void AResizedWindowIsDrawnCompletely()
    {
        using var game = new HeadlessGame().Start();
        var renderer = new IncrementalRenderer();
        foreach (var size in new SKSizeI[] { new(1400, 1200), new(435, 942), new(200, 400) })
        {
            // The game is fitted into the window with its own aspect ratio, so margins can remain.
            // A fraction of 1 means that the whole window is redrawn.
            renderer.DetectChanges(size, SKRectI.Round(SKRect.Create(size).FitRectWithAspectRatio(Screen.Width, Screen.Height)));
            Assert.Equal(1, renderer.ScreenTilesToRedraw.FractionToRedraw);
            // Without this, tiles still marked from the previous size could make the next check
            // pass.
            renderer.ScreenTilesToRedraw.Clear();
        }
    }

    /// <summary>Compares both drawings until the result is disposed.</summary>
    private static RenderingComparison FailIfPartialAndFullDrawingDiffer(HeadlessGame game) => new(game);
}
