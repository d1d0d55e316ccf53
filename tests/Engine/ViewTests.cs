/*
 * Checks views written in XML and the parts they are built from: members filled by id, styles,
 * labels, figures with clips and skins, cropped sprites and particles. The view tests write files
 * into a ContentCopy, let ViewFactory build a view by its name or list its errors, run the engine
 * for some frames and then read the components. SampleCard is the class whose members and click
 * method these views address by name. The constructor makes it known to the factory, which has to
 * happen before a view names it.
 */
using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>A component for which the tests write views.</summary>
public sealed class SampleCard : Component
{
    public Label Title = null!;
    /// <summary>
    /// Elements that share an id are added in the order of the file. An empty list is no error, and
    /// neither is a null Extra, while a missing Title is reported.
    /// </summary>
    public List<Picture> Stars = [];
    public Node? Extra;

    public int Clicks { get; private set; }
    public string? TitleAtCreation { get; private set; }

    /// <summary>
    /// This would throw if Title were still null, so the factory has to fill the members before it
    /// lets a component create itself.
    /// </summary>
    protected override void OnCreate() => TitleAtCreation = Title.Text;

    /// <summary>
    /// The view finds it through click="OkClick" although it is private. Whoever renames it has to
    /// change the view in the test too, as the compiler sees no use of it.
    /// </summary>
    private void OkClick() => Clicks++;
}

public sealed class ViewTests : EngineTestBase
{
    /// <summary>
    /// xUnit makes a new instance for each test, so the same assembly is added again and again and
    /// the factory has to bear that.
    /// </summary>
    public ViewTests() => ViewFactory.AddClassesFrom(typeof(ViewTests).Assembly);

    [Fact]
    public void TheContentOfTheGameHasNoErrors() => Assert.Empty(ContentCheck.FindAllErrors());

    [Fact]
    public void AViewCanUseATemplateAndFillsTheMembersOfItsComponent()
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
        var card = ViewFactory.Create<SampleCard>("Sample", Probe.CreateScreen());
        Engine.RunFrames();
        // The path leads through Body because the children of a view that uses a template land in
        // the node marked slot="true", not directly below the root.
        Engine.Tap("Body/Ok");
        Assert.Equal("new", card.TitleAtCreation);
        Assert.Equal(2, card.Stars.Count);
        Assert.Equal(1, card.Clicks);
        // The place comes out of the column's layout, so another star size, another spacing or a
        // change to GreenButton may move it.
        AssertNear(new Vector2(0, 77), card.Stars[0].Node.Position);
        Assert.Equal([false, true], card.Stars.Select(star => star.Node.Flipped));
    }

    [Fact]
    public void AnAttributeOverridesItsStyleWhichOverridesItsBaseStyle()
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
        var label = ViewFactory.Create<Label>("Sample");
        // Each value has another source: 500 is the attribute and beats the 700 of "ink", 30 is
        // from "note" and beats the 40 of "ink", and 2 is inherited from "ink" as nothing
        // overrides it.
        Assert.Equal((500, 30, 2), (label.Weight, label.FontSize, label.LineHeight));
        label = new Node("Label without a view").AddComponent<Label>();
        label.ApplyStyle("note");
        // Without a view there is no attribute, so the weight falls back to the 700 that "note"
        // inherits.
        Assert.Equal((700, 30, 2), (label.Weight, label.FontSize, label.LineHeight));
    }

    /// <summary>For example, the sprite of a disabled button is the disabled one, although "interactable" comes first.</summary>
    [Fact]
    public void TheOrderOfAttributesDoesNotMatter()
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
        var view = ViewFactory.Create("Sample", Probe.CreateScreen());
        Assert.Equal("gem", view.FindDescendant("Off")!.GetComponent<Picture>()!.Sprite!.Name);
        var shelf = view.FindDescendant("Shelf")!.GetComponent<ScrollView>()!;
        // Asking for a horizontal list also turns the vertical direction off, which the view does
        // not mention.
        Assert.Equal((true, false), (shelf.Horizontal, shelf.Vertical));
        // The size is that of the rect, 50 by 20, although the pivot follows after it.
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
    public void AnErrorInAViewIsReportedWithItsFileAndLine(string element, string error)
    {
        using var content = new ContentCopy();
        content.Write("views/Sample.xml", $"<node class='SampleCard'>\n<text id='Title'/>\n{element}\n</node>");
        var report = Assert.Single(ViewFactory.FindErrors("Sample"));
        Assert.StartsWith("content/views/Sample.xml:3", report);
        Assert.Contains(error, report);
    }

    [Fact]
    public void ForDevelopersAChangedViewFileUpdatesOpenViews()
    {
        using var content = new ContentCopy();
        // It is declared after the content and so disposed before it, which means that the copied
        // files outlast the engine that watches them.
        using var developer = new HeadlessEngine(isDeveloper: true);
        content.Write("views/Sample.xml", "<text text='a' font-size='40'/>");
        var label = ViewFactory.Create<Label>("Sample");
        label.Text = "set by the game";
        developer.RunFor(1);
        foreach (
            var (minute, size, view) in new[]
            {
                (1, 90, "<text text='a' font-size='90'/>"),
                // An unfinished file is ignored.
                (2, 90, "<text text='a' font-size='"),
                (3, 70, "<text text='a' font-size='70'/>"),
            }
        )
        {
            content.Write("views/Sample.xml", view);
            // Writes that follow each other quickly could get the same time. Setting it one, two
            // and three minutes ahead makes each version clearly newer than the one before.
            File.SetLastWriteTimeUtc(Assets.GetPath("views/Sample.xml"), DateTime.UtcNow.AddMinutes(minute));
            developer.RunFor(1);
            Assert.Equal(size, label.FontSize);
            // The file says 'a' in each version, so a reload that set everything anew would lose
            // the text the game has set.
            Assert.Equal("set by the game", label.Text);
        }
    }

    [Fact]
    public void ALoopingClipRaisesItsEventsInEachLoopUntilAQueuedClipFollows()
    {
        using var content = new ContentCopy();
        content.Write(
            "figures/sample.json",
            """{ "art": "chest-closed", "clips": { "open": { "lid.y": "0:0 1:-50", "events": "0.5:7" } } }"""
        );
        var figure = new Node { Size = new Vector2(236, 232) }.AddComponent<Figure>(component => component.Data = FigureData.Get("sample"));
        var (events, lidAtRest) = (new List<string>(), figure.GetBoneWorldPosition("lid"));
        figure.ClipRoundCompleted += playback => events.Add(playback.Name);
        figure.ClipEventRaised += (_, number) => events.Add($"{number}");

        figure.PlayClip("open", loop: true);
        // One step of 2.2 seconds over a clip of one second passes 0.5, 1, 1.5 and 2. That must
        // raise "7 open 7 open" in this order, though no frame falls on these times.
        Engine.RunFrames(1, 2.2f);
        // The round that has begun is still played to its end at 3, which gives the third "7
        // open". The unknown clip has no length but reports its completion, so that the queue goes
        // on, and the last clip runs once without a loop.
        figure.QueueClip("unknown");
        figure.QueueClip("open");
        Engine.RunFor(5);
        Assert.Equal("7 open 7 open 7 open unknown 7 open", string.Join(' ', events));
        // The clip says -50 and the lid ends 50 higher: y points down in the data and up in the
        // world. The last pose stays after the clip is over.
        AssertNear(lidAtRest + new Vector2(0, 50), figure.GetBoneWorldPosition("lid"));
    }

    [Fact]
    public void ALaterSkinOverridesAnEarlierOneAndUnknownSkinsAreIgnored()
    {
        var figure = new Node().AddComponent<Figure>(component => component.Art = "figures/character");
        figure.SetSkins("outfit--gown");
        Assert.Equal("gown", figure.GetWornVariant("outfit"));
        // The part before the two dashes is the slot, the part after it the variant. The last name
        // is later than denim, but no such variant exists, so denim stays. Each call replaces the
        // skins of the one before, hence no gown.
        figure.SetSkins("evening", "no-such-skin", "outfit--denim", "outfit--no-such-dress");
        Assert.Equal("denim", figure.GetWornVariant("outfit"));
        Assert.Equal("updo", figure.GetWornVariant("hair-back"));
        Assert.Null(figure.GetWornVariant("sleeve-left"));

        // An empty name takes the outfit off.
        figure.SetSkins("outfit--gown", "outfit--");
        Assert.Null(figure.GetWornVariant("outfit"));
    }

    [Fact]
    public void ACroppedSpriteIsOnlyAsLargeAsTheVisiblePartOfItsDrawing()
    {
        // A new id, so that the drawing is not in the cache.
        var svg = $"""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2000 2000" width="2000" height="2000" id="{Guid.NewGuid()}">
            <clipPath id="c"><path d="M100,200H140V230H100Z"/></clipPath>
            <g clip-path="url(#c)"><path d="M-400-400H1900V1900H-400Z" fill="#FF0000"/></g></svg>
            """;
        var drawnArea = Sprite.CreateCropped("clipped", () => svg).DrawnArea;
        // The red area reaches from -400 to 1900, but the clip leaves 40 by 30 of it. The bounds
        // above that, 100 and 90, leave room for an area that is found coarsely.
        Assert.True(drawnArea.Contains(new SKRect(100, 200, 140, 230)) && drawnArea is { Width: < 100, Height: < 90 }, $"{drawnArea}");
        // The name differs and the drawing is the same, so what is found again has to go by the
        // content.
        Assert.Equal(drawnArea, Sprite.CreateCropped("from the cache", () => svg).DrawnArea);
    }

    [Fact]
    public void ParticlesEndOnlyAfterThoseOfTheirChildren()
    {
        // Both ends of the range are equal, which makes the life of the particles exact and the
        // times below predictable.
        Particles CreateEmitter(Node? parent, float life) =>
            new Node("Sparks", parent).AddComponent<Particles>(component =>
                (component.Sprites, component.Burst, component.Lifetime) = ([Sprite.Get("sparkle")], 5, new FloatRange(life, life))
            );
        var effect = CreateEmitter(parent: null, 0.2f);
        CreateEmitter(effect.Node, 0.5f);
        CreateEmitter(new Node("Holder", effect.Node), 1);
        effect.DestroyWhenDone = true;
        // At 0.8 the particles of the effect (0.2) and of its child (0.5) are gone, but those
        // below the plain Holder live for 1. At 1.2 they have ended too, and the effect destroys
        // itself.
        Engine.RunFor(0.8f);
        Assert.True(effect.IsAlive());
        Engine.RunFor(0.4f);
        Assert.False(effect.IsAlive());
    }

    [Fact]
    [NeedsFonts]
    public void ALongTextIsWrappedAndShrinksUntilItFits()
    {
        var label = CreateLabelWithLongText();
        Assert.True(label.LineCount > 1);
        Assert.True(label.CurrentFontSize < label.FontSize);
        Assert.False(label.IsTooLargeForNode);

        // Reading the preferred size does not change the layout.
        var lineCount = label.LineCount;
        // The shrunk text fits into the node, so a preferred height beyond the node's cannot have
        // been measured at the shrunk size.
        Assert.True(label.PreferredSize.Y > label.Node.Size.Y);
        Assert.Equal(lineCount, label.LineCount);
    }

    /// <summary>
    /// The tags of "b" vanish, while "nonsense" is no known tag and is shown with its brackets.
    /// Spaces count as glyphs, which makes 48.
    /// </summary>
    [Fact]
    public void KnownTagsAreNoPartOfTheVisibleText() =>
        Assert.Equal("Quite a few words that need <nonsense> much room".Length, CreateLabelWithLongText().GlyphCount);

    [Fact]
    public void ATextIsRevealedGlyphByGlyphUntilItsNodeIsHidden()
    {
        var label = CreateLabelWithLongText();
        // Ten glyphs a second. After one second about 10 of the 48 are seen, with one more or less
        // for the rounding to frames, so the reveal is still under way when the node is hidden.
        var reveal = label.RevealText(10);
        Engine.RunFor(1);
        Assert.InRange(label.VisibleGlyphCount, 9, 11);
        label.Node.Active = false;
        Engine.RunFrames();
        Assert.True(reveal.IsCompletedSuccessfully);
        // When the node is shown again, the whole text is visible.
        Assert.True(label.VisibleGlyphCount >= label.GlyphCount);
    }

    private static Label CreateLabelWithLongText()
    {
        // The node is too narrow for one line and too low for the wrapped text at full size. The
        // tests for wrapping and shrinking rely on both.
        var label = new Node { Size = new Vector2(300, 120) }.AddComponent<Label>(component => component.Wrap = true);
        label.Text = "Quite <b>a few</b> words that need <nonsense> much room";
        return label;
    }
}
