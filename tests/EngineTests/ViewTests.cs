/*
 * Checks how view files become nodes and components, and how the figures, cropped sprites,
 * particles and labels used in them behave. Tests of views write XML into a content folder copy,
 * create the view by its file name and run frames before they look at layout or input. SampleCard
 * is the component that these views fill through ids, class names and method names. Other tests
 * build a component directly on a new node and advance the engine themselves.
 */
using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>
/// Views name this class in their class attribute and its members in id and click attributes.
/// Renaming a member therefore breaks the XML in the tests without a compiler error.
/// </summary>
public sealed class SampleCard : Component
{
    /// <summary>
    /// The view has to fill this field, which is why it starts as null despite its type. One of the
    /// error cases expects a report when no element has this id.
    /// </summary>
    public Label Title = null!;
    /// <summary>
    /// A list takes several elements with the same id, in the order of the file.
    /// </summary>
    public List<Picture> Stars = [];
    /// <summary>
    /// Stays null in the sample views. Unlike Title, an unfilled nullable field is not reported as
    /// an error.
    /// </summary>
    public Node? OptionalNode;

    public int ClickCount { get; private set; }
    public string? TitleAtCreation { get; private set; }

    /// <summary>
    /// Keeps the text as it was at this moment. This works only if the view has filled Title and
    /// applied its replaced attributes before OnCreate runs.
    /// </summary>
    protected override void OnCreate() => TitleAtCreation = Title.Text;

    /// <summary>
    /// Found by its name in the click attribute and not called from C#, so it can be private.
    /// </summary>
    private void OkClick() => ClickCount++;
}

public sealed class ViewTests : EngineTestBase
{
    /// <summary>
    /// Has to run before a view with class="SampleCard" is created. xUnit calls the constructor
    /// before each test.
    /// </summary>
    public ViewTests() => ViewFactory.RegisterClassesForViews(typeof(ViewTests).Assembly);

    [Fact]
    public void AViewReplacesAttributesOfTheTemplateThatItUses()
    {
        using var content = new ContentFolderCopy("views");
        var card = CreateCardFromTemplate(content, titleInTemplate: "old", titleInView: "new");
        // Reads the text from the time of creation, so a title that was replaced too late would
        // still be "old" here.
        Assert.Equal("new", card.TitleAtCreation);
    }

    [Fact]
    public void ElementsWhoseIdIsTheNameOfAListAreAddedToThatList()
    {
        using var content = new ContentFolderCopy("views");
        var card = CreateCardFromTemplate(content);
        Assert.Equal(2, card.Stars.Count);
        // The hidden star is in the list as well, and the flipped flags show that the list keeps
        // the order of the elements.
        Assert.Equal([false, true], card.Stars.Select(star => star.Node.Flipped));
    }

    [Fact]
    public void AButtonOfAViewCallsTheMethodThatItNames()
    {
        using var content = new ContentFolderCopy("views");
        var card = CreateCardFromTemplate(content);
        // The column "Body" comes from the template and the button from the view, so this path
        // exists only if the button was put into the slot.
        Engine.Tap("Body/Ok");
        Assert.Equal(1, card.ClickCount);
    }

    [Fact]
    public void TheElementsOfAViewAreArrangedInTheSlotOfItsTemplate()
    {
        using var content = new ContentFolderCopy("views");
        var card = CreateCardFromTemplate(content);
        // The view puts a star and, below it, a button into the template's column, which is centered as a whole.
        const float ButtonHeight = 144,
            Spacing = 10;
        // The visible star, the spacing and the button are 100 + 10 + 144 = 254 high, so the top
        // is at 127 and the middle of the star at 127 - 50 = 77, which is (144 + 10) / 2. The
        // hidden second star must take no space, otherwise the column would be 110 higher.
        AssertNear(new Vector2(0, (ButtonHeight + Spacing) / 2), card.Stars[0].Node.Position);
    }

    /// <summary>The second star is hidden and flipped.</summary>
    private SampleCard CreateCardFromTemplate(ContentFolderCopy content, string titleInTemplate = "old", string titleInView = "new")
    {
        // The slot attribute marks the column as the place for the child elements of a view that
        // uses this template.
        content.WriteFile(
            "views/SampleFrame.xml",
            $"""
            <node size="900"><text id="Title" text="{titleInTemplate}"/><column name="Body" stretch="0" spacing="10" slot="true"/></node>
            """
        );
        // The "with" element changes the Title of the template, while the stars and the button are
        // new elements for the slot. Both stars share one id because they belong to one list.
        content.WriteFile(
            "views/Sample.xml",
            $"""
            <node class="SampleCard" use="SampleFrame">
              <with path="Title" text="{titleInView}"/>
              <picture id="Stars" sprite="star" size="100"/>
              <picture id="Stars" sprite="star" size="100" active="false" flipped="true"/>
              <button name="Ok" use="GreenButton" click="OkClick"/>
            </node>
            """
        );
        var card = ViewFactory.Create<SampleCard>("Sample", ComponentCallRecorder.CreateScreenRoot());
        // The callers tap on the button and read positions, so a frame has to pass for the layout
        // first.
        Engine.RunFrames();
        return card;
    }

    [Fact]
    public void AnAttributeOverridesItsStyleWhichOverridesItsBaseStyle()
    {
        using var content = new ContentFolderCopy("views");
        WriteTestStyles(content);
        content.WriteFile("views/Sample.xml", """<text style="note" weight="500"/>""");
        var label = ViewFactory.Create<Label>("Sample");
        // Each of the three values comes from another level: 500 from the element itself instead
        // of 700, the size 30 from "note" instead of 40, and the line height from "ink", which the
        // other two levels leave unset.
        Assert.Equal(500, label.Weight);
        Assert.Equal(FontSizeOfDerivedStyle, label.FontSize);
        Assert.Equal(LineHeightOfBaseStyle, label.LineHeight);
    }

    [Fact]
    public void AStyleCanBeAppliedToALabelWithoutAView()
    {
        using var content = new ContentFolderCopy("views");
        WriteTestStyles(content);
        var label = new Node().AddComponent<Label>();
        label.ApplyNamedStyle("note");
        // No attribute overrides the weight here, so the value of the base style arrives through
        // "note".
        Assert.Equal(FontWeightOfBaseStyle, label.Weight);
        Assert.Equal(FontSizeOfDerivedStyle, label.FontSize);
        Assert.Equal(LineHeightOfBaseStyle, label.LineHeight);
    }

    private const int FontSizeOfDerivedStyle = 30,
        FontWeightOfBaseStyle = 700,
        LineHeightOfBaseStyle = 2;

    /// <summary>
    /// "note" builds on "ink" through its own style attribute and replaces just the font size. The
    /// 40 in "ink" must differ from FontSizeOfDerivedStyle, or the tests would not notice which
    /// style won.
    /// </summary>
    private static void WriteTestStyles(ContentFolderCopy content) =>
        content.WriteFile(
            "views/styles.xml",
            $"""
            <styles>
              <style name="ink" font-size="40" weight="{FontWeightOfBaseStyle}" line-height="{LineHeightOfBaseStyle}"/>
              <style name="note" style="ink" font-size="{FontSizeOfDerivedStyle}"/>
            </styles>
            """
        );

    [Fact]
    public void AButtonThatIsDisabledBeforeItsSpritesAreSetShowsItsDisabledSprite()
    {
        using var content = new ContentFolderCopy("views");
        // The order of the attributes matters: the button is already disabled when its two sprites
        // are set, and it still has to end up with the second one.
        content.WriteFile("views/Sample.xml", """<button interactable="false" sprite="coin" disabled-sprite="gem" size="100"/>""");
        var button = ViewFactory.Create("Sample", ComponentCallRecorder.CreateScreenRoot());
        Assert.Equal("gem", button.GetComponent<Picture>()!.Sprite!.Name);
    }

    [Fact]
    public void AHorizontalScrollViewDoesNotScrollVertically()
    {
        using var content = new ContentFolderCopy("views");
        content.WriteFile("views/Sample.xml", """<scroll horizontal="true"><node size="900 100"/></scroll>""");
        var list = ViewFactory.Create("Sample", ComponentCallRecorder.CreateScreenRoot()).GetComponent<ScrollView>()!;
        // The view does not mention the vertical direction, so horizontal="true" alone has to
        // switch it off.
        Assert.True(list.Horizontal);
        Assert.False(list.Vertical);
    }

    [Fact]
    public void APivotAttributeAfterARectAttributeDoesNotChangeTheSize()
    {
        using var content = new ContentFolderCopy("views");
        // The pivot follows the rect on purpose, because the size that the rect has set must
        // survive the later change of the pivot.
        content.WriteFile("views/Sample.xml", """<node rect="0 0 50 20" pivot="top-left"/>""");
        Assert.Equal(new Vector2(50, 20), ViewFactory.Create("Sample", ComponentCallRecorder.CreateScreenRoot()).Size);
    }

    /// <summary>
    /// Each case puts one faulty element into an otherwise valid view and names a part of the
    /// expected message. The last case is a second SampleCard whose own Title is missing, although
    /// the outer card has one.
    /// </summary>
    [Theory]
    [InlineData("<gizmo/>", "no element 'gizmo'")]
    [InlineData("<node id='Nobody'/>", "member 'Nobody'")]
    [InlineData("<button click='Nothing'/>", "method 'Nothing'")]
    [InlineData("<picture sprite='nowhere'/>", "no picture 'nowhere'")]
    [InlineData("<text style='plaid'/>", "no style 'plaid'")]
    [InlineData("<text text='@key_unheard_of'/>", "no text 'key_unheard_of'")]
    [InlineData("<text paint='#FFF'/>", "<text> has no attribute 'paint'")]
    [InlineData("<text color='#12345'/>", "'#12345' is not a color")]
    [InlineData("<node class='SampleCard'/>", "SampleCard.Title is not filled")]
    public void AnErrorInAViewIsReportedWithItsFileAndLine(string element, string error)
    {
        using var content = new ContentFolderCopy("views");
        // The line breaks place the faulty element on the third line, which the report must name.
        // The Title on the second line satisfies the outer card, so it causes no error of its own.
        content.WriteFile("views/Sample.xml", $"<node class='SampleCard'>\n<text id='Title'/>\n{element}\n</node>");
        // Demands exactly one report, so a mistake must not lead to further messages about the
        // same view.
        var report = Assert.Single(ViewFactory.FindErrors("Sample"));
        Assert.StartsWith("content/views/Sample.xml:3", report);
        Assert.Contains(error, report);
    }

    /// <summary>Only developers' games reload changed view files.</summary>
    [Fact]
    public void OpenViewsFollowEachValidChangeOfTheirFileButKeepTextsSetByTheGame()
    {
        using var content = new ContentFolderCopy("views");
        // The test advances this engine instead of the inherited one. It is declared after the
        // content folder and therefore disposed before it.
        using var developer = new HeadlessEngine(isDeveloper: true);
        content.WriteFile("views/Sample.xml", "<text text='a' font-size='40'/>");
        var label = ViewFactory.Create<Label>("Sample");
        // Differs from the text "a" in the file, so a reload that also applied the text attribute
        // would be noticed.
        label.Text = "set by the game";
        developer.RunFor(1);

        ChangeViewFile("<text text='a' font-size='90'/>", minutesFromNow: 1);
        AssertLabelHasFontSize(90);
        var unfinishedView = "<text text='a' font-size='";
        // The XML breaks off in the middle of an attribute, as in a file that is still being
        // edited. The label has to keep the last valid size of 90.
        ChangeViewFile(unfinishedView, minutesFromNow: 2);
        AssertLabelHasFontSize(90);
        // Shows that an invalid file does not end the watching. The times rise from 1 to 3 minutes
        // so that each change is later than the one before.
        ChangeViewFile("<text text='a' font-size='70'/>", minutesFromNow: 3);
        AssertLabelHasFontSize(70);

        // The game notices a change only if the file has a later time.
        void ChangeViewFile(string view, int minutesFromNow)
        {
            content.WriteFile("views/Sample.xml", view);
            // Has to follow the writing, which sets the time of the file to the present again.
            File.SetLastWriteTimeUtc(Assets.GetPath("views/Sample.xml"), DateTime.UtcNow.AddMinutes(minutesFromNow));
            developer.RunFor(1);
        }

        void AssertLabelHasFontSize(int size)
        {
            Assert.Equal(size, label.FontSize);
            Assert.Equal("set by the game", label.Text);
        }
    }

    [Fact]
    public void ALoopingClipRaisesItsEventsInEachLoopUntilAQueuedClipFollows()
    {
        using var content = new ContentFolderCopy("views");
        // The clip lifts the lid by 50 and raises event 7 halfway. In the files of figures, y points down.
        content.WriteFile(
            "figures/sample.json",
            """{ "art": "chest-closed", "clips": { "open": { "lid.y": "0:0 1:-50", "events": "0.5:7" } } }"""
        );
        var figure = new Node { Size = new Vector2(236, 232) }.AddComponent<Figure>(component => component.Data = FigureData.Get("sample"));
        // Measured before the clip starts, as the reference for the lifted lid at the end.
        var lidAtRest = figure.GetBoneWorldPosition("lid");
        List<string> events = [];
        figure.ClipEndReached += playback => events.Add($"end of {playback.ClipName}");
        figure.ClipEventRaised += (_, number) => events.Add($"event {number}");

        // The clip lasts one second. The single frame of 2.2 seconds covers two loops and the
        // start of the third, and the events of the skipped time must still be raised in order.
        figure.PlayClip("open", loop: true);
        // The third loop is played to its end before the next clips.
        Engine.RunFrames(1, 2.2f);
        // A clip that the figure does not have ends at once.
        figure.QueueClip("unknown");
        figure.QueueClip("open");
        // More than enough for the remaining 0.8 seconds of the third loop and the queued clip of
        // one second, which does not loop.
        Engine.RunFor(5);

        string[] loop = ["event 7", "end of open"];
        // Two loops pass in the long frame, and the third one is finished before the queue
        // continues. The unknown clip reports its end but no event 7, and then "open" plays once
        // more.
        Assert.Equal([.. loop, .. loop, .. loop, "end of unknown", .. loop], events);
        // The last clip has lifted the lid.
        AssertNear(lidAtRest + new Vector2(0, 50), figure.GetBoneWorldPosition("lid"));
    }

    [Fact]
    public void ASkinForOneSlotLeavesTheOtherSlotsUnchanged()
    {
        var figure = new Node().AddComponent<Figure>(component => component.Art = "figures/character");
        // The name of a skin for one slot consists of the slot, two hyphens and the variant.
        figure.SetSkins("outfit--gown");
        Assert.Equal("gown", figure.GetVariantWornInSlot("outfit"));
        // The skin "evening" fills many slots, for example the hair with an updo.
        figure.SetSkins("evening", "outfit--denim");
        // The later skin in the list wins for the slot that both fill, while the hair keeps what
        // "evening" gave it.
        Assert.Equal("denim", figure.GetVariantWornInSlot("outfit"));
        Assert.Equal("updo", figure.GetVariantWornInSlot("hair-back"));
    }

    [Fact]
    public void UnknownSkinsAreIgnored()
    {
        var figure = new Node().AddComponent<Figure>(component => component.Art = "figures/character");
        figure.SetSkins("outfit--gown");
        // Mixes an unknown skin and an unknown variant of a known slot with two valid names. The
        // unknown variant comes last, so it would replace or remove the denim if it were not
        // ignored.
        figure.SetSkins("evening", "no-such-skin", "outfit--denim", "outfit--no-such-dress");
        Assert.Equal("denim", figure.GetVariantWornInSlot("outfit"));
        Assert.Equal("updo", figure.GetVariantWornInSlot("hair-back"));
        Assert.Null(figure.GetVariantWornInSlot("sleeve-left"));
    }

    [Fact]
    public void ASkinWithAnEmptyVariantRemovesTheOutfit()
    {
        var figure = new Node().AddComponent<Figure>(component => component.Art = "figures/character");
        figure.SetSkins("outfit--gown", "outfit--");
        // An empty variant is not treated as unknown: it clears the slot that the skin before it
        // has filled.
        Assert.Null(figure.GetVariantWornInSlot("outfit"));
    }

    [Fact]
    public void ACroppedSpriteIsOnlyAsLargeAsTheVisiblePartOfItsDrawing()
    {
        // The values are left, top, right and bottom, so the visible part is 40 x 30 in a drawing
        // of 2000 x 2000.
        var visiblePart = new SKRect(100, 200, 140, 230);
        var svg = CreateClippedSvg(visiblePart);
        // The visible part is measured on a small copy of the drawing, which is not exact.
        const float MaxMargin = 60;
        var drawnArea = Sprite.CreateCroppedFromSvg("clipped", () => svg).AreaInPoints;
        // Checks that nothing visible is cut off. The two checks below limit the excess instead,
        // to less than 100 x 90 in total.
        Assert.True(drawnArea.Contains(visiblePart), $"{drawnArea}");
        Assert.True(drawnArea.Width < visiblePart.Width + MaxMargin, $"{drawnArea}");
        Assert.True(drawnArea.Height < visiblePart.Height + MaxMargin, $"{drawnArea}");
    }

    [Fact]
    public void ACroppedSpriteHasTheSameAreaIfItsDrawingComesFromTheCache()
    {
        // The text is created once, so both sprites get the same drawing with the same new ID.
        var svg = CreateClippedSvg(new SKRect(100, 200, 140, 230));
        // The first sprite puts its drawing into the cache, and the second one reads it from there.
        var newArea = Sprite.CreateCroppedFromSvg("not in the cache", () => svg).AreaInPoints;
        // The sprites have different names but the same drawing, so the cache has to recognize the
        // content and not the name.
        Assert.Equal(newArea, Sprite.CreateCroppedFromSvg("from the cache", () => svg).AreaInPoints);
    }

    /// <summary>The new ID ensures that the drawing is not in the cache yet.</summary>
    private static string CreateClippedSvg(SKRect visiblePart) =>
        $"""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 2000 2000" width="2000" height="2000" id="{Guid.NewGuid()}">
            <clipPath id="c"><path d="M{visiblePart.Left},{visiblePart.Top}H{visiblePart.Right}V{visiblePart.Bottom}H{visiblePart.Left}Z"/></clipPath>
            <g clip-path="url(#c)"><path d="M-400-400H1900V1900H-400Z" fill="#FF0000"/></g></svg>
            """;

    [Fact]
    public void AnEffectIsDestroyedAfterTheParticlesOfItsChildrenHaveEnded()
    {
        // Has the shortest life of the three emitters, so the effect would vanish much too early
        // if it looked at its own particles alone.
        var effect = CreateEmitter(parent: null, lifeSeconds: 0.2f);
        CreateEmitter(effect.Node, lifeSeconds: 0.5f);
        // The holder has no particles itself, so the emitter below it is found only by a search
        // beyond the direct children.
        CreateEmitter(new Node("Holder", effect.Node), lifeSeconds: 1);
        effect.DestroyWhenDone = true;
        Engine.RunFor(0.8f);
        // After 0.8 seconds, the particles with lives of 0.2 and 0.5 seconds are gone and those of
        // one second remain. At 1.2 seconds, these have ended too.
        Assert.True(effect.IsAlive());
        Engine.RunFor(0.4f);
        Assert.False(effect.IsAlive());

        // Both ends of the lifetime range are equal, so the particles of a burst have no random
        // lifetimes and the checked times are reliable.
        static Particles CreateEmitter(Node? parent, float lifeSeconds) =>
            new Node("Sparks", parent).AddComponent<Particles>(component =>
            {
                component.Sprites = [Sprite.Get("sparkle")];
                component.Burst = 5;
                component.Lifetime = new FloatRange(lifeSeconds, lifeSeconds);
            });
    }

    [FactWithGameFonts]
    public void ALongTextIsWrappedAndShrinksUntilItFits()
    {
        var label = CreateLabelWithLongText();
        Assert.True(label.LineCount > 1);
        Assert.True(label.FontSizeAfterShrinking < label.FontSize);
        Assert.False(label.IsTooLargeForNode);
    }

    [FactWithGameFonts]
    public void MeasuringATextWithoutShrinkingDoesNotChangeItsLayout()
    {
        var label = CreateLabelWithLongText();
        var lineCount = label.LineCount;
        // At its full font size, the text is higher than the 120 points of the node, so this
        // property has to measure another layout than the one in use.
        Assert.True(label.TextSizeWithoutShrinking.Y > label.Node.Size.Y);
        // The full-size measurement must not replace the shrunken layout whose lines were counted
        // before.
        Assert.Equal(lineCount, label.LineCount);
    }

    [Fact]
    public void KnownTagsAreNoPartOfTheVisibleText()
    {
        var label = CreateLabelWithLongText("Quite <b>a few</b> words that need <nonsense> much room");
        // The tags around "a few" are removed with their 7 characters, while the unknown tag stays
        // visible with its 10. Spaces count as glyphs, too.
        Assert.Equal("Quite a few words that need <nonsense> much room".Length, label.GlyphCount);
    }

    [Fact]
    public void ATextIsRevealedGlyphByGlyph()
    {
        var label = CreateLabelWithLongText();
        // The task is not awaited, because the reveal advances only while this test runs the
        // engine.
        _ = label.RevealText(lettersPerSecond: 10);
        Engine.RunFor(1);
        // Ten letters per second give about 10 glyphs after one second. The range allows for one
        // glyph more or less at the frame borders.
        Assert.InRange(label.VisibleGlyphCount, 9, 11);
    }

    [Fact]
    public void HidingANodeCompletesTheRevealOfItsText()
    {
        var label = CreateLabelWithLongText();
        var reveal = label.RevealText(lettersPerSecond: 10);
        Engine.RunFor(1);
        // Makes sure that the reveal is still under way: 48 glyphs need almost five seconds, so
        // the completion below comes from hiding the node.
        Assert.False(reveal.IsCompleted);
        label.Node.Active = false;
        Engine.RunFrames();
        Assert.True(reveal.IsCompletedSuccessfully);
        // The visible count may exceed the number of glyphs once the whole text is shown.
        Assert.True(label.VisibleGlyphCount >= label.GlyphCount);
    }

    /// <summary>
    /// The node of 300 x 120 is too small for the text at the initial font size, which forces both
    /// wrapping and shrinking. A larger node or a shorter text would make the tests of these two
    /// pointless.
    /// </summary>
    private static Label CreateLabelWithLongText(string text = "Quite <b>a few</b> words that need <nonsense> much room")
    {
        var label = new Node { Size = new Vector2(300, 120) }.AddComponent<Label>(component => component.Wrap = true);
        label.Text = text;
        return label;
    }
}
