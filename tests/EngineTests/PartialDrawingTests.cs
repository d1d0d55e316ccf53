/*
 * Changes scenes step by step while a RenderingComparison checks that the partially redrawn
 * picture equals a full drawing. Each test creates its own engine, builds the scene, attaches the
 * comparison and then alternates between a change and running frames. Where a test runs
 * FramesBetweenComparisons frames, each step gets its own comparison. Two tests also check the
 * number of comparisons, so that they cannot pass without having compared anything.
 */
namespace Tests.EngineTests;

/// <summary>A window redraws only the areas that have changed. These tests compare the result with a full drawing.</summary>
public sealed class PartialDrawingTests
{
    /// <summary>The area behind an overlay (a picture that dims the screen) is cached.</summary>
    [Fact]
    public void ChangesBehindATransparentScreenOverlayAreVisible()
    {
        // Disposed after the comparison below, which uses this engine, because using declarations
        // are disposed in reverse order.
        using var engine = new HeadlessEngine();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        CreateSquarePicture(screen, 0, 100);
        var (left, right) = (CreateSquarePicture(screen, -200, 300), CreateSquarePicture(screen, 200, 300));
        var overlay = CreateSquarePicture(screen, 0, 5000);
        overlay.Color = Color.Black.WithAlpha(0.3f);
        using var comparison = FailIfPartialAndFullDrawingDiffer(engine);
        // The changes build on each other, so their order matters. For example, the left square is
        // destroyed while the overlay is hidden. When the overlay returns, an outdated cache of
        // the area behind it would still show the square.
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
            engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
        // One comparison per change. A lower number would mean that some intermediate state was
        // never checked.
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

    /// <summary>Nodes behind an opaque picture are not drawn.</summary>
    [Fact]
    public void NodesBehindTheTransparentPartsOfAPictureAreDrawn()
    {
        // The stars show through wherever a picture is transparent. If the engine wrongly treats
        // such a part as opaque, the stars behind it are missing from one of the drawings.
        using var engine = new HeadlessEngine();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        FillScreenWithStars();
        var pictures = CreatePicturesInFrontOfStars();
        using var comparison = FailIfPartialAndFullDrawingDiffer(engine);
        foreach (var (i, art) in FindSpritesThatStretchInTheMiddle().Index())
        {
            // With a scale of 4, the corners are larger than the picture.
            pictures.ForEach(picture => (picture.Sprite, picture.SliceScale) = (Sprite.Get(art), i % 2 == 0 ? 1 : 4));
            // Lets a comparison happen before the next sprite replaces this one.
            engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
        // Guards against a search that finds hardly any sprites, with which the loop would compare
        // little or nothing.
        const int MinSpriteCount = 20;
        Assert.True(comparison.ComparisonCount > MinSpriteCount);

        void FillScreenWithStars()
        {
            // Seven columns and ten rows: i % 7 gives x from -480 to 480, and the integer division
            // i / 7 gives y from -1035 to 1035.
            for (var i = 0; i < 70; i++)
                new Node("Star", screen) { Size = new(150), Position = new(160 * (i % 7 - 3), 230 * (i / 7 - 4.5f)) }
                    .AddComponent<Picture>()
                    .Sprite = Sprite.Get("star");
        }

        // Very different proportions, from wide to tall, so that the middle of a sprite is
        // stretched in different ways. The centers are at the heights -870, -290, 290 and 870. The
        // sprites are set later by the loop.
        List<Picture> CreatePicturesInFrontOfStars() =>
            [
                .. new Vector2[] { new(1000, 400), new(200, 900), new(500, 160), new(400, 400) }.Select(
                    (size, i) => new Node("Picture", screen) { Size = size, Position = new(0, 580 * (i - 1.5f)) }.AddComponent<Picture>()
                ),
            ];

        // Sorted because the order of GetFiles is not guaranteed, and the position in the list
        // decides whether a sprite is tested with a scale of 1 or 4.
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
        using var engine = new HeadlessEngine();
        var screen = ComponentCallRecorder.CreateScreenRoot();
        CreateSquarePicture(screen, -100, 300, -300);
        CreateSquarePicture(screen, 300, 300, 100);
        var largePicture = CreateSquarePicture(screen, 0, 700);
        largePicture.Color = Color.Black;
        using var comparison = FailIfPartialAndFullDrawingDiffer(engine);
        // The large picture moves to the upper left in 80 small steps. Its right edge goes from
        // 350 to 192 and its lower edge from -350 to -192, which gradually uncovers the two
        // squares.
        for (var distance = 0; distance < 160; distance += 2)
        {
            largePicture.Node.Position = new(-distance, distance);
            engine.RunFrames(RenderingComparison.FramesBetweenComparisons);
        }
    }

    /// <summary>For example, foam stays in place when the sponge turns.</summary>
    [Fact]
    public void ParticlesInWorldSpaceDoNotMoveWhenTheirNodeRotates()
    {
        using var engine = new HeadlessEngine();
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
        engine.RunFrames(2);
        // The particle was created in the middle of the screen, and stays there when its node moves to the right.
        particles.Node.Position = new(400, 0);
        using var comparison = FailIfPartialAndFullDrawingDiffer(engine);
        // The particle must outlive these 90 frames, hence its lifetime of 9 seconds. If it turned
        // with its node, which is 400 away, it would leave the middle after about 3 degrees, since
        // it reaches only 20 from its center.
        for (var degrees = 0; degrees < 90; degrees++)
        {
            particles.Node.Rotation = degrees;
            engine.RunFrames();
            var pixels = comparison.IncrementallyDrawnPixels;
            var background = pixels.GetPixel(0, 0);
            var middleOfScreen = pixels.GetPixel(pixels.Width / 2, pixels.Height / 2);
            Assert.True(middleOfScreen != background, $"The particle has moved at {degrees}°");
        }
    }

    /// <summary>Compares both drawings until the result is disposed.</summary>
    private static RenderingComparison FailIfPartialAndFullDrawingDiffer(HeadlessEngine engine) => new(engine);

    /// <summary>
    /// No sprite is assigned. The square is drawn as a solid area whose color the tests can change.
    /// </summary>
    private static Picture CreateSquarePicture(Node screen, float x, float size, float y = 0)
    {
        var square = new Node("Square", screen) { Size = new Vector2(size), Position = new Vector2(x, y) }.AddComponent<Picture>();
        square.Solid = true;
        return square;
    }
}
