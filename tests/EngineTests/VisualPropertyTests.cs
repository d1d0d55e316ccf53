/*
 * Checks by reflection that setting a public property of a visual to another value shows on the
 * screen. AssertChangeIsVisible is the common path: it builds example visuals for the type, runs
 * the engine, takes a screenshot, applies the change and takes another one, then compares the
 * incrementally drawn pixels with a complete image. The new value comes from
 * GetOtherValueForProperty, and the Create methods provide visuals on which such a value makes a
 * difference. Two more tests cover the resolution of a stretched sprite and the accent color of
 * sprites.
 */
using System.Reflection;
using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>
/// Tests that a change of any property is visible in the next frame, also in a window, which redraws only what has changed.
/// </summary>
public sealed class VisualPropertyTests : EngineTestBase
{
    private const int LongerSideOfPicture = 1000,
        ShorterSideOfPicture = 40;

    private static readonly Color Blue = Color.Parse("#3070F0");

    /// <summary>These properties have an effect only when a figure plays its animations.</summary>
    private static readonly string[] AnimationPropertyNames =
    [
        nameof(Figure.Clip),
        nameof(Figure.Overlay),
        nameof(Figure.Speed),
        nameof(Figure.IsFrozen),
    ];

    /// <summary>All public properties, so that new ones are tested automatically.</summary>
    public static TheoryData<Type, string> TestedProperties
    {
        get
        {
            // GetProperties also returns inherited properties, so a property of a base class is
            // tested again for each visual type. The check of DeclaringType leaves out properties
            // that are declared above Visual. A new subclass of Visual gets its cases
            // automatically, and they fail with NotSupportedException until AssertChangeIsVisible
            // has an example of it.
            TheoryData<Type, string> cases = [];
            // ParticleTests tests the properties of particles, because most of them only affect new particles.
            foreach (
                var type in typeof(Visual).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Visual)) && type != typeof(Particles))
            )
            foreach (var property in type.GetProperties(BindingFlags.Public | BindingFlags.Instance))
                if (
                    property.SetMethod is { IsPublic: true }
                    && property.DeclaringType!.IsAssignableTo(typeof(Visual))
                    && !AnimationPropertyNames.Contains(property.Name)
                )
                    cases.Add(type, property.Name);
            return cases;
        }
    }

    [TheoryWithGameFonts]
    [MemberData(nameof(TestedProperties))]
    public void ChangingAPropertyIsVisible(Type visualType, string propertyName)
    {
        var property = visualType.GetProperty(propertyName)!;
        // The old value is read from each visual separately, so several examples of one type may
        // get different new values.
        AssertChangeIsVisible(visualType, visual =>
            property.SetValue(visual, GetOtherValueForProperty(property, property.GetValue(visual)))
        );
    }

    [Fact]
    public void ChangingTheSizeOfANodeChangesItsPicture() =>
        AssertChangeIsVisible(typeof(Picture), visual => visual.Node.Size *= new Vector2(0.5f, 0.9f));

    [Theory]
    [InlineData(LongerSideOfPicture, ShorterSideOfPicture)]
    [InlineData(ShorterSideOfPicture, LongerSideOfPicture)]
    public void TheResolutionOfAStretchedPictureDependsOnItsLongerSide(float width, float height)
    {
        const string Art = "star";
        // Another test may have rendered the sprite in a higher resolution.
        Sprite.RemoveFromCache([ContentPacks.ArtFolderPrefix + Sprite.GetSvgFileName(Art)]);
        var picture = new Node("Picture", ComponentCallRecorder.CreateScreenRoot())
        {
            Size = new Vector2(width, height),
        }.AddComponent<Picture>();
        (picture.Sprite, picture.Fit) = (Sprite.Get(Art), PictureFit.Stretch);
        // At one pixel per unit, the longer side of 1000 units covers 1000 pixels, which is why
        // the lower limit below equals LongerSideOfPicture.
        const int PixelsPerUnit = 1;
        Renderer.TakeScreenshot(PixelsPerUnit);
        // This returns the image that was rendered for the screenshot.
        var pixels = picture.Sprite.GetImage(pixelsPerPoint: 0);
        // Fewer pixels would look blurry, and more than twice as many would waste memory.
        Assert.InRange(Math.Max(pixels.Width, pixels.Height), LongerSideOfPicture, 2 * LongerSideOfPicture);
    }

    private void AssertChangeIsVisible(Type visualType, Action<Visual> change)
    {
        var screen = ComponentCallRecorder.CreateScreenRoot();
        // The spreads run the lazy iterators to their end, so all examples exist before the first
        // frame. The whole screenshot is compared, so it is enough if the change shows in one of
        // them.
        List<Visual> visuals =
            visualType == typeof(Picture) ? [.. CreatePictures(screen)]
            : visualType == typeof(Label) ? [.. CreateLabels(screen)]
            : visualType == typeof(Figure) ? [CreateFigure(screen)]
            : throw new NotSupportedException($"Create an example of {visualType.Name} here");
        // The comparison is created before the engine runs, so that it is in place for the frames
        // before and after the change. Its pixels are read at the end.
        using var comparison = new RenderingComparison(Engine);
        Engine.RunFor(0.5f);
        var before = Renderer.TakeScreenshot(0.4f);

        visuals.ForEach(change);
        Engine.RunFor(0.5f);
        Assert.NotEqual(before, Renderer.TakeScreenshot(0.4f));
        // The assertion above fails if the change has no effect at all. This one fails if the
        // effect is there but the incremental drawing left more than one percent of the pixels in
        // their old state.
        Assert.InRange(GetShareOfOutdatedPixels(comparison.IncrementallyDrawnPixels), 0, 0.01f);
    }

    /// <summary>Returns the share of pixels that differ from a complete screenshot.</summary>
    private static float GetShareOfOutdatedPixels(SKBitmap windowPixels)
    {
        // The scale is the ratio of the widths, so that both images have the same size and their
        // pixels can be compared by index.
        using var screen = Renderer.CaptureImage(windowPixels.Width / Screen.Width);
        using var pixels = screen.PeekPixels();
        var (ours, count) = (windowPixels.Pixels, 0);
        var others = pixels.GetPixelSpan<SKColor>();
        // Small differences are tolerated: red and green must differ by more than 60 together. A
        // pixel that is off by 40 and 25 counts, one that is off by 30 and 30 does not, and blue
        // is ignored.
        for (var i = 0; i < ours.Length; i++)
            if (Math.Abs(ours[i].Red - others[i].Red) + Math.Abs(ours[i].Green - others[i].Green) > 60)
                count++;
        return count / (float)ours.Length;
    }

    /// <summary>Particles around an item have the item's accent color.</summary>
    [Theory]
    [InlineData("coin", OrangeHue, YellowHue)]
    [InlineData("gem", CyanHue, BlueHue)]
    public void TheAccentColorOfASpriteIsItsMostFrequentHue(string spriteName, float minHue, float maxHue)
    {
        var drawing = Sprite.Get(spriteName);
        Assert.InRange(GetAccentHue(drawing), minHue, maxHue);
        // Without a drawing, the color is calculated from the pixels.
        var png = Sprite.CreateFromPng(drawing.ToPng())!;
        Assert.InRange(GetAccentHue(png), minHue, maxHue);

        // ToHsv returns the hue in degrees from 0 to 360, the unit of the hue constants below.
        static float GetAccentHue(Sprite sprite)
        {
            var accent = sprite.Accent;
            new SKColorF(accent.R, accent.G, accent.B).ToHsv(out float hue, out _, out _);
            return hue;
        }
    }

    private const float OrangeHue = 30,
        YellowHue = 50,
        CyanHue = 180,
        BlueHue = 215;

    private static IEnumerable<Picture> CreatePictures(Node screen)
    {
        // The index puts the three pictures at the heights -700, 0 and 700. The last one has no
        // art and is a solid area instead.
        foreach (var (i, art) in new[] { "button-green", "coin", null }.Index())
        {
            var position = new Vector2(0, 700 * (i - 1));
            // Stars are visible wherever the picture is transparent.
            for (var star = 0; star < 9; star++)
                new Node("Star", screen)
                {
                    Size = new Vector2(80),
                    Position = position + new Vector2(460 * (star % 3 - 1), 260 * (star / 3 - 1)),
                }
                    .AddComponent<Picture>()
                    .Sprite = Sprite.Get("star");
            var node = new Node("Picture", screen) { Size = new Vector2(1000, 600), Position = position };
            var picture = node.AddComponent<Picture>();
            (picture.Sprite, picture.Solid) = (art is null ? null : Sprite.Get(art), art is null);
            picture.Color = Color.Parse("#E0A060");
            // Properties of a partial fill or of a blurred shadow can show only on a picture that
            // has them.
            if (art == "coin")
                (picture.Fill, picture.Shadow, picture.ShadowBlur) = (0.7f, Color.Black, 40);
            yield return picture;
        }
    }

    private static IEnumerable<Label> CreateLabels(Node screen)
    {
        // The first label wraps, the last one fits its width and the middle one does neither, so
        // that properties which depend on the layout find a label where they matter.
        for (var i = 0; i < 3; i++)
        {
            var node = new Node("Text", screen) { Size = new Vector2(200), Position = new Vector2(0, 500 * (i - 1)) };
            var label = node.AddComponent<Label>();
            (label.Text, label.Wrap, label.FitWidth) = ("Somebody <b>waits</b> at home", i == 0, i == 2);
            (label.Outline, label.Shadow, label.Align) = (Color.Black, Color.White, Align.TopLeft);
            yield return label;
        }
    }

    private static Figure CreateFigure(Node screen) =>
        new Node("Friend", screen) { Size = new Vector2(1000, 2000) }.AddComponent<Figure>(component =>
            component.Data = FigureData.Get("makeover")
        );

    /// <summary>
    /// The order of the cases matters. Infinity and zero come before the general float, because
    /// multiplying them by 0.3 would not change them. A null value matches no type pattern and is
    /// handled by the type of the property, which is why strings appear twice. The last case is
    /// meant for colors; for a property of a new type, SetValue would throw because a color does
    /// not fit.
    /// </summary>
    private static object GetOtherValueForProperty(PropertyInfo property, object? value) =>
        value switch
        {
            bool isOn => !isOn,
            float.PositiveInfinity => 200f,
            0f => property.Name == nameof(Picture.Shine) ? 0.5f : 40f,
            float number => number * 0.3f,
            int => 3,
            string => property.Name == nameof(Figure.Skin) ? "outfit--gown" : "key_ok",
            Vector2 place => place + new Vector2(20),
            Enum choice => Enum.ToObject(choice.GetType(), Convert.ToInt32(choice) + 1),
            _ when property.PropertyType == typeof(Color[]) => new[] { Blue, Color.White, Blue, Color.Black },
            _ when property.PropertyType == typeof(Sprite) => Sprite.Get("star"),
            _ when property.PropertyType == typeof(FigureData) => FigureData.Get("hat"),
            _ when property.PropertyType == typeof(Rect?) => new Rect(100, 100, 400, 400),
            _ when property.PropertyType == typeof(string) => property.Name == nameof(Figure.Art) ? "figures/hat" : "key_ok",
            _ => Blue,
        };
}
