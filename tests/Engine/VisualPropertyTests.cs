/*
 * Sets each public property of pictures, labels and figures to another value and checks that the
 * screen changes and that a window which redraws in part shows the same. Properties lists the
 * cases by reflection, Another picks a value that differs from the current one, and SeeChange
 * builds the visuals, applies the change and compares. Pictures, Labels and Friend build scenes
 * varied enough for a property to have a visible effect somewhere. Two further tests cover how
 * fine stretched art is made and which hue is taken as its accent.
 */
using System.Reflection;
using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>Whatever is set on a picture, a text or a figure is seen in the next frame, also by a window, which draws only what has changed.</summary>
public sealed class LookTests : EngineTest
{
    /// <summary>
    /// The new value for colours in Another, so the scenes below must not begin with it.
    /// </summary>
    private static readonly Color Blue = Color.Parse("#3070F0");

    /// <summary>They tell how a figure begins or goes on.</summary>
    private static readonly string[] Later = [nameof(Figure.Clip), nameof(Figure.Overlay), nameof(Figure.Speed), nameof(Figure.IsFrozen)];

    /// <summary>A new property joins by itself.</summary>
    public static TheoryData<Type, string> Properties
    {
        get
        {
            TheoryData<Type, string> cases = [];
            // What counts is where a property is declared: those of Visual and the classes below
            // it are taken, those a visual inherits from further up are not. A property without a
            // public setter is left out as well.
            foreach (var type in (Type[])[typeof(Picture), typeof(Label), typeof(Figure)])
            foreach (var property in type.GetProperties(BindingFlags.Public | BindingFlags.Instance))
                if (
                    property.SetMethod is { IsPublic: true }
                    && property.DeclaringType!.IsAssignableTo(typeof(Visual))
                    && !Later.Contains(property.Name)
                )
                    cases.Add(type, property.Name);
            return cases;
        }
    }

    [Theory]
    [NeedsFonts]
    [MemberData(nameof(Properties))]
    public void EachPropertyChangesWhatIsSeen(Type type, string name)
    {
        var property = type.GetProperty(name)!;
        // The old value is read from each visual at the moment of the change, as the visuals of
        // one scene begin with different ones.
        SeeChange(type, visual => property.SetValue(visual, Another(property, property.GetValue(visual))));
    }

    [Fact]
    public void APictureIsAsLargeAsItsNode() => SeeChange(typeof(Picture), visual => visual.Node.Size *= new Vector2(0.5f, 0.9f));

    [Theory]
    [InlineData(1000, 40)]
    [InlineData(40, 1000)]
    public void AStretchedPictureIsAsFineAsItsLongerWayNeeds(float width, float height)
    {
        const string Art = "star";
        // Another test may have made it finer.
        Sprite.RemoveFromCache([Packs.ArtPrefix + Sprite.GetFileName(Art)]);
        var picture = new Node("Picture", Probe.NewScreen()) { Size = new Vector2(width, height) }.AddComponent<Picture>();
        (picture.Sprite, picture.Fit) = (Sprite.Get(Art), PictureFit.Stretch);
        // Drawing comes first, as it is what asks for the art in the size that is needed.
        Renderer.TakeScreenshot(1);
        var pixels = picture.Sprite.GetImage(0);
        // At scale 1 the longer side covers 1000 pixels. Fewer would look blurred, and more than
        // twice as many would be a waste.
        Assert.InRange(Math.Max(pixels.Width, pixels.Height), 1000, 2000);
    }

    private void SeeChange(Type type, Action<Visual> change)
    {
        var screen = Probe.NewScreen();
        // Pictures and Labels are lazy, so the list runs them once. Going through them a second
        // time would add the nodes to the screen again.
        List<Visual> visuals =
            type == typeof(Picture) ? [.. Pictures(screen)]
            : type == typeof(Label) ? [.. Labels(screen)]
            : [Friend(screen)];
        // It has to exist before the change, or its window would draw the whole scene anew and
        // miss nothing.
        using var comparison = new RenderingComparison(Bench);
        Bench.RunFor(0.5f);
        var before = Renderer.TakeScreenshot(0.4f);

        visuals.ForEach(change);
        Bench.RunFor(0.5f);
        // The whole screen is compared, so it is enough if one of the visuals shows the change.
        // Shine, for example, may matter to one picture and not to another.
        Assert.NotEqual(before, Renderer.TakeScreenshot(0.4f));
        // Up to one pixel in a hundred may differ, since edges can be smoothed differently when a
        // part is drawn alone.
        Assert.InRange(ShareOfOtherPixels(comparison.ShownPixels), 0, 0.01f);
    }

    /// <summary>Than on a picture of the screen that knows of no window.</summary>
    private static float ShareOfOtherPixels(SKBitmap shown)
    {
        // The scale gives the capture the width of the window's picture, so that one index means
        // the same pixel in both.
        using var screen = Renderer.CaptureImage(shown.Width / Screen.Width);
        using var pixels = screen.PeekPixels();
        var (ours, count) = (shown.Pixels, 0);
        // The raw four bytes are read as an SKColor, whose lowest byte is blue and whose highest
        // is alpha. The channels match as long as the capture is laid out as BGRA.
        var others = pixels.GetPixelSpan<SKColor>();
        // Red and green differences are added: 40 and 25 make 65 and count, 30 and 30 make 60 and
        // do not.
        for (var i = 0; i < ours.Length; i++)
            if (Math.Abs(ours[i].Red - others[i].Red) + Math.Abs(ours[i].Green - others[i].Green) > 60)
                count++;
        return count / (float)ours.Length;
    }

    /// <summary>What bursts from a thing has its color.</summary>
    [Theory]
    [InlineData("coin", 30, 50)]
    [InlineData("gem", 180, 215)]
    public void AnAccentIsTheHueThatMostOfTheArtHas(string art, float from, float to)
    {
        // The second sprite is the first one turned into pixels and read back, so the accent is
        // checked for a drawing as well as for a plain image.
        foreach (var picture in new[] { Sprite.Get(art), Sprite.CreateFromPng(Sprite.Get(art).ToPng())! })
        {
            var accent = picture.Accent;
            // The accent's channels run from 0 to 1, as SKColorF wants them. The hue comes back in
            // degrees from 0 to 360.
            new SKColorF(accent.R, accent.G, accent.B).ToHsv(out float hue, out _, out _);
            Assert.InRange(hue, from, to);
        }
    }

    /// <summary>Art that stretches in the middle, art that keeps its shape, and a plain area.</summary>
    private static IEnumerable<Picture> Pictures(Node screen)
    {
        foreach (var (i, art) in new[] { "button-green", "coin", null }.Index())
        {
            // The three places are 700 apart, at -700, 0 and 700, and the pictures are 600 high,
            // so they do not overlap.
            var place = new Vector2(0, 700 * (i - 1));
            // They shine through wherever the picture lets them.
            for (var star = 0; star < 9; star++)
                new Node("Star", screen)
                {
                    // Three rows of three: star 0 is at (-460, -260) and star 5 at (460, 0) from
                    // the middle. With half a star, 40, the outer ones end at 500 and 300, just at
                    // the edges of the picture.
                    Size = new Vector2(80),
                    Position = place + new Vector2(460 * (star % 3 - 1), 260 * (star / 3 - 1)),
                }
                    .AddComponent<Picture>()
                    .Sprite = Sprite.Get("star");
            var node = new Node("Picture", screen) { Size = new Vector2(1000, 600), Position = place };
            var picture = node.AddComponent<Picture>();
            (picture.Sprite, picture.Solid) = (art is null ? null : Sprite.Get(art), art is null);
            picture.Color = Color.Parse("#E0A060");
            // The others hide what lies behind them.
            if (art == "coin")
                (picture.Fill, picture.Shadow, picture.ShadowBlur) = (0.7f, Color.Black, 40);
            yield return picture;
        }
    }

    /// <summary>One that takes several lines, one that must shrink, and one that gives its node its size.</summary>
    private static IEnumerable<Label> Labels(Node screen)
    {
        for (var i = 0; i < 3; i++)
        {
            var node = new Node("Text", screen) { Size = new Vector2(200), Position = new Vector2(0, 500 * (i - 1)) };
            // Label 0 wraps, label 1 does neither and has to shrink, label 2 widens its node.
            // Outline and shadow get colours so that what shapes them can be seen.
            var label = node.AddComponent<Label>();
            (label.Text, label.Wrap, label.FitWidth) = ("Somebody <b>waits</b> at home", i == 0, i == 2);
            (label.Outline, label.Shadow, label.Align) = (Color.Black, Color.White, Align.TopLeft);
            yield return label;
        }
    }

    private static Figure Friend(Node screen) =>
        new Node("Friend", screen) { Size = new Vector2(1000, 2000) }.AddComponent<Figure>(made => made.Data = FigureData.Get("makeover"));

    /// <summary>
    /// The order of the cases matters. Infinity and 0 come before the other floats, because
    /// multiplying by 0.3 would leave them as they are, while 1 becomes 0.3. A null matches none of
    /// the type patterns and is decided by the property's type further down. An enum takes the next
    /// number, so a scene should not begin with the last value. Whatever matches nothing gets Blue;
    /// for a new property of some other type SetValue then throws, and a case has to be added here.
    /// </summary>
    private static object Another(PropertyInfo property, object? value) =>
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
