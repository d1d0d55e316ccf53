using SkiaSharp;

namespace Tests.EngineTests;

public sealed class SampleCard : Component
{
    public Label Title = null!;
    public List<Picture> Stars = [];
    public Node? Extra;

    public int Clicks { get; private set; }
    public string? TitleAtCreation { get; private set; }

    protected override void OnCreate() => TitleAtCreation = Title.Text;

    private void OkClick() => Clicks++;
}

public sealed class ViewTests : EngineTest
{
    public ViewTests() => Views.AddClasses(typeof(ViewTests).Assembly);

    [Fact]
    public void All_content_is_sound() => Assert.Empty(ContentCheck.FindAllErrors());

    [Fact]
    public void A_template_is_overridden_filled_through_its_slot_and_bound_before_any_hook()
    {
        using var content = new ContentCopy();
        content.Write(
            "views/SampleFrame.xml",
            """<node size="900"><text id="Title" text="old"/><column name="Body" stretch="0" spacing="10" slot="true"/></node>"""
        );
        content.Write(
            "views/Sample.xml",
            """
            <node class="SampleCard" use="SampleFrame">
              <with path="Title" text="new"/>
              <picture id="Stars" sprite="star" size="100"/>
              <picture id="Stars" sprite="star" size="100" active="false" flipped="true"/>
              <button name="Ok" use="GreenButton" click="OkClick"/>
            </node>
            """
        );
        var card = Views.Create<SampleCard>("Sample", Probe.NewScreen());
        Bench.RunFrames();
        Bench.Tap("Body/Ok");
        Assert.Equal(("new", 2, 1), (card.TitleAtCreation, card.Stars.Count, card.Clicks));
        AssertNear(new Vector2(0, 77), card.Stars[0].Node.Position);
        Assert.Equal([false, true], card.Stars.Select(star => star.Node.Flipped));
    }

    /// <summary>What is said nearer counts more: on the element, in its style, in the style on which that builds.</summary>
    [Fact]
    public void A_style_gives_what_nobody_has_said_nearer()
    {
        using var content = new ContentCopy();
        content.Write(
            "views/styles.xml",
            """
            <styles>
              <style name="ink" font-size="40" weight="700" line-height="2"/>
              <style name="note" style="ink" font-size="30"/>
            </styles>
            """
        );
        content.Write("views/Sample.xml", """<text style="note" weight="500"/>""");
        var label = Views.Create<Label>("Sample");
        Assert.Equal((500, 30, 2), (label.Weight, label.FontSize, label.LineHeight));
        label = new Node("Said later").AddComponent<Label>();
        label.ApplyStyle("note");
        Assert.Equal((700, 30, 2), (label.Weight, label.FontSize, label.LineHeight));
    }

    /// <summary>In whichever order they are written.</summary>
    [Fact]
    public void Attributes_that_depend_on_each_other_come_to_the_same()
    {
        using var content = new ContentCopy();
        content.Write(
            "views/Sample.xml",
            """
            <node>
              <button name="Off" interactable="false" sprite="coin" disabled-sprite="gem" size="100"/>
              <scroll name="Shelf" horizontal="true"><node size="900 100"/></scroll>
              <node name="Corner" rect="0 0 50 20" pivot="top-left"/>
            </node>
            """
        );
        var view = Views.Create("Sample", Probe.NewScreen());
        Assert.Equal("gem", view.FindDescendant("Off")!.GetComponent<Picture>()!.Sprite!.Name);
        var shelf = view.FindDescendant("Shelf")!.GetComponent<ScrollView>()!;
        Assert.Equal((true, false), (shelf.Horizontal, shelf.Vertical));
        Assert.Equal(new Vector2(50, 20), view.FindDescendant("Corner")!.Size);
    }

    [Theory]
    [InlineData("<gizmo/>", "no element 'gizmo'")]
    [InlineData("<node id='Nobody'/>", "member 'Nobody'")]
    [InlineData("<button click='Nothing'/>", "method 'Nothing'")]
    [InlineData("<picture sprite='nowhere'/>", "no picture 'nowhere'")]
    [InlineData("<text style='plaid'/>", "no style 'plaid'")]
    [InlineData("<text text='@key_unheard_of'/>", "no text 'key_unheard_of'")]
    [InlineData("<text colour='#FFF'/>", "<text> has no attribute 'colour'")]
    [InlineData("<text color='#12345'/>", "'#12345' is not a color")]
    [InlineData("<node class='SampleCard'/>", "SampleCard.Title is not filled")]
    public void A_fault_is_named_with_its_file_and_line(string element, string fault)
    {
        using var content = new ContentCopy();
        content.Write("views/Sample.xml", $"<node class='SampleCard'>\n<text id='Title'/>\n{element}\n</node>");
        var found = Assert.Single(Views.FindErrors("Sample"));
        Assert.StartsWith("content/views/Sample.xml:3", found);
        Assert.Contains(fault, found);
    }

    [Fact]
    public void A_developer_sees_a_changed_view_at_once()
    {
        using var content = new ContentCopy();
        using var developer = new HeadlessEngine(isDeveloper: true);
        content.Write("views/Sample.xml", "<text text='a' font-size='40'/>");
        var label = Views.Create<Label>("Sample");
        label.Text = "set by the game";
        developer.RunFor(1);
        foreach (
            var (minute, size, view) in new[]
            {
                (1, 90, "<text text='a' font-size='90'/>"),
                // She is in the middle of writing.
                (2, 90, "<text text='a' font-size='"),
                (3, 70, "<text text='a' font-size='70'/>"),
            }
        )
        {
            content.Write("views/Sample.xml", view);
            File.SetLastWriteTimeUtc(Assets.GetPath("views/Sample.xml"), DateTime.UtcNow.AddMinutes(minute));
            developer.RunFor(1);
            Assert.Equal((size, "set by the game"), (label.FontSize, label.Text));
        }
    }

    [Fact]
    public void A_figure_signals_completes_each_pass_and_goes_on_to_what_is_queued()
    {
        using var content = new ContentCopy();
        content.Write(
            "figures/sample.json",
            """{ "art": "chest-closed", "clips": { "open": { "lid.y": "0:0 1:-50", "events": "0.5:7" } } }"""
        );
        var figure = new Node { Size = new Vector2(236, 232) }.AddComponent<Figure>(made => made.Data = FigureData.Get("sample"));
        var (heard, rest) = (new List<string>(), figure.GetBoneWorldPosition("lid"));
        figure.Completed += entry => heard.Add(entry.Name);
        figure.ClipEventRaised += (_, number) => heard.Add($"{number}");

        figure.PlayClip("open", loop: true);
        Bench.RunFrames(1, 2.2f);
        figure.QueueClip("unknown");
        figure.QueueClip("open");
        Bench.RunFor(5);
        Assert.Equal("7 open 7 open 7 open unknown 7 open", string.Join(' ', heard));
        AssertNear(rest + new Vector2(0, 50), figure.GetBoneWorldPosition("lid"));
    }

    [Fact]
    public void Later_skins_win_and_unknown_ones_are_skipped()
    {
        var figure = new Node().AddComponent<Figure>(made => made.Art = "figures/character");
        figure.SetSkins("outfit--gown");
        Assert.Equal("gown", figure.GetWornVariant("outfit"));
        figure.SetSkins("evening", "no-such-skin", "outfit--denim", "outfit--no-such-dress");
        Assert.Equal(
            ("denim", "updo", null),
            (figure.GetWornVariant("outfit"), figure.GetWornVariant("hair-back"), figure.GetWornVariant("sleeve-left"))
        );
        figure.SetSkins("outfit--gown", "outfit--");
        Assert.Null(figure.GetWornVariant("outfit"));
    }

    [Fact]
    public void A_part_of_a_figure_takes_no_pixels_for_what_is_clipped_away()
    {
        // One that no earlier run has drawn already.
        var svg = $"""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2000 2000" width="2000" height="2000" id="{Guid.NewGuid()}">
            <clipPath id="c"><path d="M100,200H140V230H100Z"/></clipPath>
            <g clip-path="url(#c)"><path d="M-400-400H1900V1900H-400Z" fill="#FF0000"/></g></svg>
            """;
        var frame = Sprite.CreateCropped("clipped", () => svg).DrawnArea;
        Assert.True(frame.Contains(new SKRect(100, 200, 140, 230)) && frame is { Width: < 100, Height: < 90 }, $"{frame}");
        Assert.Equal(frame, Sprite.CreateCropped("from the disk", () => svg).DrawnArea);
    }

    [Fact]
    public void Particles_report_their_end_only_after_those_below()
    {
        Particles Emitter(Node? parent, float life) =>
            new Node("Sparks", parent).AddComponent<Particles>(made =>
                (made.Sprites, made.Burst, made.Lifetime) = ([Sprite.Get("sparkle")], 5, new FloatRange(life, life))
            );
        var effect = Emitter(parent: null, 0.2f);
        Emitter(effect.Node, 0.5f);
        Emitter(new Node("Holder", effect.Node), 1);
        effect.DestroyWhenDone = true;
        Bench.RunFor(0.8f);
        Assert.True(effect.IsAlive());
        Bench.RunFor(0.4f);
        Assert.False(effect.IsAlive());
    }

    [Fact]
    [NeedsFonts]
    public void Text_wraps_shrinks_and_reveals_until_it_is_switched_off()
    {
        var label = new Node { Size = new Vector2(300, 120) }.AddComponent<Label>(made => made.Wrap = true);
        label.Text = "Quite <b>a few</b> words that need <nonsense> much room";
        Assert.Equal("Quite a few words that need <nonsense> much room".Length, label.GlyphCount);
        Assert.True(label.LineCount > 1 && label.CurrentFontSize < label.FontSize && !label.IsTooLargeForNode);

        // Who asks for the room that it would like does not change it.
        var lines = label.LineCount;
        Assert.True(label.PreferredSize.Y > label.Node.Size.Y);
        Assert.Equal(lines, label.LineCount);

        var reveal = label.RevealText(10);
        Bench.RunFor(1);
        Assert.InRange(label.VisibleGlyphCount, 9, 11);
        label.Node.Active = false;
        Bench.RunFrames();
        Assert.True(reveal.IsCompletedSuccessfully);
        // What is said next is there at once.
        Assert.True(label.VisibleGlyphCount >= label.GlyphCount);
    }
}
