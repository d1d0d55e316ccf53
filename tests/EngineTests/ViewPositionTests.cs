/*
 * Creates a view file for each entry of a table, draws the views one after another and compares
 * the area of their pixels with the expected corners. The table covers anchors, stretching, order,
 * masks, fills, layouts, scrolling, sprites and texts. The parent measures 400 x 200 and the
 * origin is its middle, so x runs from -200 to 200 and y from -100 at the bottom to 100 at the
 * top. Mismatches are collected and reported together at the end.
 */
namespace Tests.EngineTests;

/// <summary>Measures on a screenshot where small views are visible.</summary>
public sealed class ViewPositionTests : EngineTestBase
{
    /// <summary>
    /// The tag is left open so that an entry can add its own attributes and close it. Its color is
    /// also what the test looks for to decide which pixels to measure.
    /// </summary>
    private const string UnclosedXmlTagOfRedPicture = """<picture solid="true" color="#FF0000" """;

    /// <summary>
    /// Each view with the lower left and the upper right corner of its red pixels, or of all pixels if nothing is red. The corners are
    /// measured from the middle of the parent, which has a size of 400 x 200.
    /// </summary>
    private static readonly (string View, string DrawnArea)[] ViewsWithDrawnArea =
    [
        (UnclosedXmlTagOfRedPicture + """size="100 60"/>""", "-50 -30 50 30"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" pos="30 -20"/>""", "-20 -50 80 10"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" anchor="top-left"/>""", "-250 70 -150 130"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" anchor="top-left" pivot="top-left"/>""", "-200 40 -100 100"),
        (UnclosedXmlTagOfRedPicture + """size="0" anchor="0 0 0.5 1"/>""", "-200 -100 0 100"),
        (UnclosedXmlTagOfRedPicture + """stretch="10 20 30 40"/>""", "-190 -60 170 80"),
        (UnclosedXmlTagOfRedPicture + """stretch="10 40"/>""", "-190 -60 190 60"),
        (UnclosedXmlTagOfRedPicture + """rect="10 20 100 60"/>""", "-190 20 -90 80"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" rotation="90" pivot="0 0.5"/>""", "-30 0 30 100"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" flipped="true" pivot="0 0.5"/>""", "-100 -30 0 30"),
        ($"""<node size="100 60" scale="0.5 2">{UnclosedXmlTagOfRedPicture} stretch="0"/></node>""", "-25 -60 25 60"),
        ($"""<node size="80 40" mask="0">{UnclosedXmlTagOfRedPicture} size="300"/></node>""", "-40 -20 40 20"),
        ($"""<node alpha="0">{UnclosedXmlTagOfRedPicture} size="100"/></node>""", "nothing"),
        ($"""<node active="false">{UnclosedXmlTagOfRedPicture} size="100"/></node>""", "nothing"),
        ($"""{UnclosedXmlTagOfRedPicture} size="40" order="1"/><picture solid="true" size="100"/>""", "-20 -20 20 20"),
        ($"""{UnclosedXmlTagOfRedPicture} size="40"/><picture solid="true" size="100"/>""", "nothing"),
        (
            $"""<node order="2">{UnclosedXmlTagOfRedPicture} size="40" order="-1"/></node><picture solid="true" size="100"/>""",
            "-20 -20 20 20"
        ),
        ($"""<picture solid="true" size="40" layer="Popup"/>{UnclosedXmlTagOfRedPicture} size="20"/>""", "nothing"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0.25" fill-from="Left"/>""", "-50 -30 -25 30"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0.25" fill-from="Right"/>""", "25 -30 50 30"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0.25" fill-from="Bottom"/>""", "-50 -30 50 -15"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0.25" fill-from="Top"/>""", "-50 15 50 30"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0.25" fill-from="Ring"/>""", "0 0 50 30"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0.25" fill-from="RingAnticlockwise"/>""", "-50 0 0 30"),
        (UnclosedXmlTagOfRedPicture + """size="100 60" fill="0"/>""", "nothing"),
        ($"""<row stretch="0" spacing="10">{UnclosedXmlTagOfRedPicture} size="50"/><node size="50"/></row>""", "-55 -25 -5 25"),
        (
            $"""<row stretch="0" spacing="10" reverse="true">{UnclosedXmlTagOfRedPicture} size="50"/><node size="50"/></row>""",
            "5 -25 55 25"
        ),
        (
            $"""<row stretch="0" spacing="10" align="TopLeft" padding="10 20 30 40"><node size="50"/>{UnclosedXmlTagOfRedPicture} size="50"/></row>""",
            "-130 30 -80 80"
        ),
        (
            $"""<row stretch="0" align="BottomRight" padding="10 20 30 40">{UnclosedXmlTagOfRedPicture} size="50"/></row>""",
            "120 -60 170 -10"
        ),
        ($"""<row stretch="0" spacing="10">{UnclosedXmlTagOfRedPicture} size="50" flex="1"/><node size="50"/></row>""", "-200 -25 140 25"),
        ($"""<row stretch="0" fill-across="true">{UnclosedXmlTagOfRedPicture} size="50"/></row>""", "-25 -100 25 100"),
        (
            $"""<row stretch="0">{UnclosedXmlTagOfRedPicture} size="50"/><node size="50" ignore-layout="true"/><node size="50" active="false"/></row>""",
            "-25 -25 25 25"
        ),
        ($"""<column stretch="0" spacing="10">{UnclosedXmlTagOfRedPicture} size="50"/><node size="50"/></column>""", "-25 5 25 55"),
        (
            $"""<column size="10" fit-width="true" fit-height="true"><node size="70 50"/><add class="Picture" solid="true" color="#FF0000"/></column>""",
            "-35 -25 35 25"
        ),
        (
            $"""<grid stretch="0" cell="40" columns="2" spacing="10 20"><node/><node/>{UnclosedXmlTagOfRedPicture}/></grid>""",
            "-20 -50 20 -10"
        ),
        ($"""<grid stretch="0" cell="120 40" spacing="10"><node/><node/><node/>{UnclosedXmlTagOfRedPicture}/></grid>""", "-60 -45 60 -5"),
        (
            $"""<scroll size="100"><node size="100 400">{UnclosedXmlTagOfRedPicture} size="60" anchor="top-left" pivot="top-left"/></node></scroll>""",
            "-50 -10 10 50"
        ),
        (
            $"""<scroll size="100" horizontal="true" vertical="false"><node size="400 100">{UnclosedXmlTagOfRedPicture} size="60" anchor="0 0.5"/></node></scroll>""",
            "-50 -30 -20 30"
        ),
        ("""<picture sprite="coin" size="200 100"/>""", "-50 -50 50 50"),
        ("""<picture sprite="coin" size="200 100" fit="Stretch"/>""", "-100 -50 100 50"),
        ("""<text text="I" font-size="100" size="400 200" color="#FF0000" align="TopLeft"/>""", "within -200 0 -100 100"),
        ("""<text text="I" font-size="100" size="400 200" color="#FF0000" align="BottomRight"/>""", "within 100 -100 200 0"),
        ("""<text text="A&lt;br>B" font-size="60" size="400 200" color="#FF0000"/>""", "within -50 -70 50 70"),
        ("""<text text="I&lt;size=50%>&lt;color=#FF0000>II" font-size="200" size="400 200"/>""", "within -60 -90 60 20"),
    ];

    /// <summary>
    /// Expected areas follow from the 400 x 200 parent. For stretch="10 20 30 40", the margins are
    /// left, top, right and bottom, so the corners are -200 + 10, -100 + 40, 200 - 30 and 100 - 20.
    /// A row of two nodes of 50 with a spacing of 10 is 110 wide and centered, so its first node
    /// reaches from -55 to -5. With flex, the node takes the remaining 400 - 50 - 10 = 340. Three
    /// grid cells of 120 fit next to each other, and the fourth one is centered in the second row.
    /// </summary>
    [FactWithGameFonts]
    public void EachAttributeOfAViewMovesAndResizesWhatIsDrawn()
    {
        // The view files are written through this object, which is disposed at the end of the
        // test, so the views have to be created before that.
        using var content = new ContentFolderCopy("views");
        // The row number makes the file names unique, and the second loop has to build the same
        // names. The surrounding node supplies the size that the expected corners refer to.
        foreach (var (row, (view, _)) in ViewsWithDrawnArea.Index())
            content.WriteFile($"views/Cases{row}.xml", $"""<node size="400 200">{view}</node>""");
        // The views share one screen, so a view must be gone before the next one is measured.
        var screen = ComponentCallRecorder.CreateScreenRoot();
        List<string> errors = [];
        foreach (var (row, (view, expectedArea)) in ViewsWithDrawnArea.Index())
        {
            var node = ViewFactory.Create($"Cases{row}", screen);
            // The measurement reads what is drawn, so frames have to run between the creation of a
            // view and its measurement.
            Engine.RunFrames(2);
            // If a view has red parts, only their position is measured.
            var hasRedParts = view.Contains("FF0000");
            // Without red parts, as with the coin sprite, the other pixels count too. The color
            // can also stand inside a text, so in the case with mixed font sizes the uncolored
            // first letter is left out.
            var area = DrawnAreaMeasurement.DescribeDrawnArea(redAndBlueOnly: hasRedParts);
            // An expected area is an exact rectangle, "nothing", or "within" followed by limits.
            // The limits are used for texts, whose pixels depend on the shapes of the letters.
            if (!DrawnAreaMeasurement.IsAreaAsExpected(expectedArea, area))
                errors.Add($"{view}\n  is at {area}, not at {expectedArea}");
            // Otherwise, the pixels of this view would be part of the next measurement.
            node.Destroy();
        }
        // Comparing after the loop shows the failed views of a run together, each with its XML and
        // both areas.
        Assert.True(errors.Count == 0, string.Join('\n', errors));
    }
}
