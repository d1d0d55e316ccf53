/*
 * Checks how a figure plays, blends, layers and stops clips, raises their events, and takes on
 * other drawings, skins and colors. xUnit creates an instance of the class for each test, so the
 * constructor builds a fresh chest from JSON text in a temporary content folder and stores the
 * screen position of its lid before a clip runs. Many tests then start a clip, advance the engine
 * by a chosen time, and compare the lid with that stored position. Others compare the drawn area
 * or whole screenshots, and the palette tests only transform SVG text.
 */
namespace Tests.EngineTests;

/// <summary>Figures are drawings with movable parts, and clips are their animations.</summary>
public sealed class FigureTests : EngineTestBase
{
    /// <summary>
    /// A channel such as "lid.x" lists keys as time:value, so "0:0 2:30" goes from 0 to 30 within 2
    /// seconds, while a lone value such as "30" holds throughout. In "events", the number after the
    /// colon is the one that event handlers receive. The text has no outer braces because the
    /// constructor inserts it into the "clips" object.
    /// </summary>
    private const string ClipsJson = """
        "rest": { "duration": 1, "lid.x": "0" },
        "right": { "duration": 1, "lid.x": "30" },
        "far": { "duration": 1, "lid.x": "90" },
        "long": { "figure.x": "0:0 0.5:0", "lid.x": "0:0 2:30", "figure.y": "0:0 1:0" },
        "pose": { "lid.x": "30" },
        "with events": { "duration": 1, "events": "0:1 0.5:2 0.75:3" },
        "x": { "duration": 1, "figure.x": "0:0 1:60" },
        "y": { "duration": 1, "figure.y": "0:0 1:60" },
        "scaleX": { "duration": 1, "figure.scaleX": "0:1 1:0.5" },
        "scaleY": { "duration": 1, "figure.scaleY": "0:1 1:0.5" },
        "alpha": { "duration": 1, "figure.alpha": "0:1 1:0" },
        "faint lid": { "lid.alpha": "0.5" },
        "no lid": { "lid.alpha": "0" }
        """;

    /// <summary>
    /// The three clips below share this pose and differ only in the parts that they bring to the
    /// front, so their screenshots can differ only through the drawing order. In strings that start
    /// with two dollar signs, double braces insert a value and single braces are plain JSON.
    /// </summary>
    private const string RaisedArmPoseJson = """ "duration": 1, "arm-left.rotation": "100", "forearm-left.rotation": "135" """,
        RaisedArmClipsJson =
            $$"""
                "behind": { {{RaisedArmPoseJson}} },
                "in front": { {{RaisedArmPoseJson}}, "forearm-left.front": "1" },
                "both in front": { {{RaisedArmPoseJson}}, "forearm-left.front": "1", "hand-left.front": "1" }
                """;

    /// <summary>
    /// These repeat the final "lid.x" values in ClipsJson and must change together with them.
    /// </summary>
    private const float ChestLidShiftInClipNamedRight = 30,
        ChestLidShiftInClipNamedFar = 90,
        ChestLidShiftInClipNamedLong = 30,
        ChestLidShiftInClipNamedPose = 30;

    /// <summary>
    /// The "duration" that clips in ClipsJson set. Tests that need the end of a clip run a little
    /// longer than this.
    /// </summary>
    private const float ClipSeconds = 1;

    /// <summary>The default time for blending from one clip to the next.</summary>
    private const float ClipBlendingSeconds = 0.15f;

    /// <summary>
    /// Used both for the size of the chest and for the edge shift expected from "scaleX", so the
    /// two stay in step.
    /// </summary>
    private const float FigureWidth = 236;

    private readonly Figure _figure;
    /// <summary>
    /// The zero point for AssertChestLidIsShiftedBy. It remains valid after a test assigns other
    /// data only if the new figure places the same lid on the same node.
    /// </summary>
    private readonly Vector2 _chestLidScreenPositionAtRest;

    public FigureTests()
    {
        // The copied folder lacks files that a start of the engine needs, so it is used only here.
        using var content = new ContentFolderCopy("figures");
        content.WriteFile("figures/one-way-chest.json", $$"""{ "art": "chest-closed", "clips": { {{ClipsJson}} } }""");
        _figure = new Node("Chest", ComponentCallRecorder.CreateScreenRoot()) { Size = new Vector2(FigureWidth, 232) }.AddComponent<Figure>(
            component => component.Data = FigureData.Get("one-way-chest")
        );
        // This must be read before a clip plays, or the shift of that clip would become part of
        // the zero point.
        _chestLidScreenPositionAtRest = ChestLidScreenPosition;
    }

    /// <summary>
    /// Calculated anew at each use, so it follows the current pose.
    /// </summary>
    private Vector2 ChestLidScreenPosition => Camera.WorldToScreen(_figure.GetBoneWorldPosition("lid"));

    /// <summary>
    /// The vertical offset is 0, so a lid that also moves up or down fails the check. Callers pass
    /// a larger tolerance in the middle of a blend.
    /// </summary>
    private void AssertChestLidIsShiftedBy(float distance, float tolerance = 0.01f) =>
        AssertNear(_chestLidScreenPositionAtRest + new Vector2(distance, 0), ChestLidScreenPosition, tolerance);

    /// <summary>
    /// Parses four numbers in the order of the tuple. The measurement returns "nothing" for an
    /// empty screen, which float.Parse rejects with an exception, so something must be visible when
    /// this is called.
    /// </summary>
    private static (float Left, float Bottom, float Right, float Top) GetFigureEdges()
    {
        var edges = DrawnAreaMeasurement.DescribeDrawnArea().Split(' ').Select(float.Parse).ToArray();
        return (edges[0], edges[1], edges[2], edges[3]);
    }

    /// <summary>
    /// The clips "x" and "y" move the figure by 60 units. The other clips halve its width or height, and its lower edge stays in place.
    /// </summary>
    [Theory]
    [InlineData("x", 60, 0, 1, 1)]
    [InlineData("y", 0, -60, 1, 1)]
    [InlineData("scaleX", FigureWidth / 4, 0, 0.5f, 1)]
    [InlineData("scaleY", 0, 0, 1, 0.5f)]
    public void AClipCanMoveAndScaleTheWholeFigure(
        string clip,
        float leftEdgeShift,
        float lowerEdgeShift,
        float widthFactor,
        float heightFactor
    )
    {
        // The comparison needs the edges of a drawn figure before the clip changes them.
        Engine.RunFrames();
        var rest = GetFigureEdges();
        _figure.PlayClip(clip);
        // The extra 0.2 seconds lead past the end of the clip, which does not loop and has to hold
        // its last values.
        Engine.RunFor(ClipSeconds + 0.2f);

        // A small screenshot is not exact.
        const float EdgeTolerance = 8,
            SizeTolerance = 12;
        var moved = GetFigureEdges();
        // "scaleX" shrinks the figure around its horizontal center. The width of 236 becomes 118,
        // so the left edge moves inwards by 236 / 4 = 59.
        Assert.Equal(rest.Left + leftEdgeShift, moved.Left, EdgeTolerance);
        // A rising "figure.y" lowers the measured value, so 60 in the clip "y" becomes -60 here.
        Assert.Equal(rest.Bottom + lowerEdgeShift, moved.Bottom, EdgeTolerance);
        Assert.Equal((rest.Right - rest.Left) * widthFactor, moved.Right - moved.Left, SizeTolerance);
        Assert.Equal((rest.Top - rest.Bottom) * heightFactor, moved.Top - moved.Bottom, SizeTolerance);
    }

    /// <summary>
    /// The folder copy is already disposed when this runs. A second Get with the same name must
    /// therefore not return the data loaded before, and a name without a file gives data without
    /// clips instead of an exception.
    /// </summary>
    [Fact]
    public void AFigureFromAnotherContentFolderIsNotUsedAfterwards() =>
        // The constructor of this class has loaded the figure from a temporary folder.
        Assert.Empty(FigureData.Get("one-way-chest").ClipsByName);

    [Fact]
    public void AClipCanFadeOutTheWholeFigure()
    {
        Engine.RunFrames();
        // Without this check, a figure that is never drawn would pass the test too.
        Assert.NotEqual("nothing", DrawnAreaMeasurement.DescribeDrawnArea());
        _figure.PlayClip("alpha");
        Engine.RunFor(ClipSeconds + 0.2f);
        Assert.Equal("nothing", DrawnAreaMeasurement.DescribeDrawnArea());
    }

    [Fact]
    public void AFigureBlendsFromOneClipToTheNext()
    {
        _figure.PlayClip("rest", loop: true);
        Engine.RunFor(0.5f);
        _figure.PlayClip("right", loop: true);
        // One frame of 0.075 seconds covers half of the blending time, so the lid should be half
        // way from 0 to 30, at 15. Several shorter frames could end slightly off that point.
        Engine.RunFrames(1, ClipBlendingSeconds / 2);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedRight / 2, tolerance: 0.5f);
        Engine.RunFor(0.3f);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedRight);
    }

    [Fact]
    public void AClipOnAHigherTrackReplacesTheLowerOneUntilItIsStopped()
    {
        // (30 + 90) / 2 = 60, which the lid passes twice: on its way to the higher track and on
        // its way back.
        const float HalfWay = (ChestLidShiftInClipNamedRight + ChestLidShiftInClipNamedFar) / 2;
        _figure.PlayClip("right", loop: true);
        Engine.RunFor(0.5f);

        // When the clip on the higher track is stopped, the figure returns to the lower track in the usual blending time.
        const float OwnBlendingSeconds = 0.6f;
        // The blending time is set on the returned playback before the next frame runs, so it
        // holds for the whole blend. One frame of 0.3 seconds is then half of 0.6.
        _figure.PlayClip("far", loop: true, track: 1).PoseBlendSeconds = OwnBlendingSeconds;
        Engine.RunFrames(1, OwnBlendingSeconds / 2);
        AssertChestLidIsShiftedBy(HalfWay, tolerance: 0.5f);
        Engine.RunFor(0.6f);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedFar);

        _figure.StopClipsOnTrack(1);
        // Half of the default time is used here, not half of 0.6: the blending time of the stopped
        // clip does not apply to the way back.
        Engine.RunFrames(1, ClipBlendingSeconds / 2);
        AssertChestLidIsShiftedBy(HalfWay, tolerance: 0.5f);
        Engine.RunFor(0.3f);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedRight);
    }

    /// <summary>For example, the face of a customer moves with the body.</summary>
    [Fact]
    public void APartOfAFigureMovesWithTheParentThatItsFileDeclares()
    {
        using var content = new ContentFolderCopy("figures");
        // The clip moves only "body" and has no channel for "lid", so a shifted lid can only come
        // from the declared parent.
        content.WriteFile(
            "figures/hung-chest.json",
            """{ "art": "chest-closed", "parents": { "lid": "body" }, "clips": { "right": { "body.x": "30" } } }"""
        );
        // The new data uses the same drawing on the same node, so the rest position stored by the
        // constructor still serves for comparison.
        _figure.Data = FigureData.Get("hung-chest");
        _figure.PlayClip("right", loop: true);
        Engine.RunFor(0.5f);
        AssertChestLidIsShiftedBy(30);
    }

    [Theory]
    [InlineData("its pack was not downloaded yet", null)]
    [InlineData("it includes a drawing that does not exist", "<svg viewBox='0 0 9 9' data-include='events/none'/>")]
    [InlineData("the pivot of a part is not a position", "<svg viewBox='0 0 9 9'><g id='hand' data-pivot='left'/></svg>")]
    [InlineData(
        "two parts are each other's parent",
        "<svg viewBox='0 0 9 9'><rect id='hand' data-parent='arm' width='9' height='9'/><g id='arm' data-parent='hand'/></svg>"
    )]
    public void AFigureWithAMissingOrInvalidDrawingShowsAPlaceholder(string reason, string? drawing)
    {
        using var pack = new ContentFolderCopy("figures");
        pack.WriteFile("content/figures/guest.json", "{ \"art\": \"events/guest\" }");
        // In the first case no drawing is written, so the figure file refers to one that is
        // missing.
        if (drawing != null)
            pack.WriteFile("art/events/guest.svg", drawing);
        ContentPacks.ActivateLocalPackFolders(pack.FolderPath);
        _figure.Data = FigureData.Get("guest");
        // A frame has to run with the new data before the drawn area is measured.
        Engine.RunFrames();
        Assert.True(DrawnAreaMeasurement.DescribeDrawnArea() != "nothing", $"No placeholder is visible, although {reason}");
    }

    [Fact]
    public void APartOfAFigureCanFadeAlone()
    {
        // In these clips, the lid is opaque, half transparent, and invisible.
        var screenshots = new[] { "rest", "faint lid", "no lid" }.Select(clip =>
        {
            _figure.PlayClip(clip, loop: true);
            Engine.RunFor(0.5f);
            return Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
        });
        // The query is lazy, so the clips are played and captured here, one after the other.
        // Enumerating it again would play them again. If the half transparent lid looked like the
        // opaque one, the count would be 2.
        Assert.Equal(3, screenshots.Distinct().Count());
    }

    [Fact]
    public void TheSpeedsOfAFigureAndOfItsClipAreMultiplied()
    {
        const float FigureSpeed = 2,
            ClipSpeed = 0.5f,
            Seconds = 0.4f;
        _figure.Speed = FigureSpeed;
        var playback = _figure.PlayClip("x");
        // Four frames of 0.1 seconds at speed 2 play 0.8 seconds of the clip.
        Engine.RunFrames(4, Seconds / 4);
        Assert.Equal(FigureSpeed * Seconds, playback.PlayedSeconds, 0.001f);
        playback.Speed = ClipSpeed;
        Engine.RunFrames(4, Seconds / 4);
        // The second half runs at 2 * 0.5 = 1 and adds 0.4 seconds to the first 0.8. The result of
        // 1.2 is longer than the clip, so PlayedSeconds must go on counting past its end.
        Assert.Equal(FigureSpeed * Seconds + FigureSpeed * ClipSpeed * Seconds, playback.PlayedSeconds, 0.001f);
    }

    [Fact]
    public void AClipWithoutADurationIsAsLongAsItsLongestChannel()
    {
        // The file of the figure sets no duration for this clip, so its longest channel counts.
        const float LongestChannelSeconds = 2;
        // The channels of "long" end after 0.5, 2 and 1 seconds. The longest is in the middle, so
        // taking the first or the last one would give a wrong duration.
        Assert.Equal(LongestChannelSeconds, _figure.GetClipDuration("long"));
        _figure.PlayClip("long");
        Engine.RunFor(LongestChannelSeconds + 0.1f);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedLong);
    }

    /// <summary>
    /// The clip "pose" has neither a duration nor key times, and looping it must still hold the lid
    /// at 30.
    /// </summary>
    [Fact]
    public void AClipWithoutMovementKeepsItsPose()
    {
        _figure.PlayClip("pose", loop: true);
        Engine.RunFor(0.5f);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedPose);
    }

    [Fact]
    public void AClipThatIsStartedWhenAnotherEndsReplacesTheQueuedOne()
    {
        _figure.PlayClip("rest");
        _figure.QueueClip("right", loop: true);
        // The handler runs when "rest" ends, while "right" is waiting in the queue. The name check
        // keeps the end of another clip from starting "far" again.
        _figure.ClipEndReached += entry =>
        {
            if (entry.ClipName == "rest")
                _figure.PlayClip("far", loop: true);
        };
        // One second for "rest" leaves another second, more than the blend to the next clip needs.
        // The lid is then at 90, or at 30 if the queued clip had won.
        Engine.RunFor(2);
        AssertChestLidIsShiftedBy(ChestLidShiftInClipNamedFar);
    }

    [Fact]
    public void WaitingForAClipEndsWhenAnotherOneReplacesIt()
    {
        var waiting = _figure.PlayClipToEnd("rest");
        Engine.RunFrames();
        _figure.PlayClip("right");
        Engine.RunFrames();
        // This is true only for a task that ran to its end, so a replaced clip must neither cancel
        // the waiting code nor make it fail.
        Assert.True(waiting.IsCompletedSuccessfully);
    }

    [Fact]
    public void StoppingAllClipsReturnsAFigureToItsRestPosition()
    {
        _figure.PlayClip("right", loop: true);
        Engine.RunFor(0.5f);
        // The looping clip would hold the lid at 30 for good, so only this call can bring it back
        // to 0.
        _figure.StopClipsOnAllTracks();
        Engine.RunFrames();
        AssertChestLidIsShiftedBy(0);
    }

    [Fact]
    public void APaletteSwapReplacesTheMainColorAndKeepsLighterAndDarkerShades()
    {
        // A palette is one string with the main color first, then a lighter and a darker shade.
        // The results are read in the same order.
        const string Velvet = "#C04060 #E080A0 #601830",
            Metal = "#FFC53E";
        var colors = GetColorsAfterPaletteSwaps(Velvet, (Velvet, Metal));
        var (main, lighter, darker) = (colors[0], colors[1], colors[2]);
        AssertSimilarColor(Metal, main);
        Assert.True(GetLightness(lighter) > GetLightness(main), $"{lighter} must be lighter than {main}");
        Assert.True(GetLightness(darker) < GetLightness(main), $"{darker} must be darker than {main}");

        static float GetLightness(SkiaSharp.SKColor color)
        {
            color.ToHsl(out _, out _, out var lightness);
            return lightness;
        }
    }

    /// <summary>One swap replaces red by gold, and another one gold by blue.</summary>
    [Fact]
    public void AColorThatAPaletteSwapHasProducedIsNotReplacedByAnotherSwap()
    {
        const string Red = "#C04060 #E080A0 #601830",
            Gold = "#FFC53E",
            Blue = "#35B8C9",
            OtherColor = "#123456";
        // The drawing holds five colors: indexes 0 to 2 come from the red palette, 3 is gold and 4
        // is in no palette. If the swaps were applied one after the other, index 0 would turn from
        // red to gold and then to blue.
        var colors = GetColorsAfterPaletteSwaps($"{Red} {Gold} {OtherColor}", (Red, Gold), (Gold, Blue));
        // The palette "red" consists of three colors.
        var (formerRed, formerGold, formerOther) = (colors[0], colors[3], colors[4]);
        AssertSimilarColor(Gold, formerRed);
        AssertSimilarColor(Blue, formerGold);
        AssertSimilarColor(OtherColor, formerOther);
    }

    /// <summary>
    /// Draws one path per color and reads the colors back after the swaps, so callers can find a
    /// result by its position in the text.
    /// </summary>
    private static List<SkiaSharp.SKColor> GetColorsAfterPaletteSwaps(string colors, params (string Palette, string NewColor)[] swaps)
    {
        var drawing = string.Concat(colors.Split(' ').Select(color => $"<path fill=\"{color}\"/>"));
        var recolored = PaletteSwap.ReplaceColors(
            drawing,
            [.. swaps.Select(swap => (new PaletteSwap(on: null, [swap.Palette]), swap.NewColor))]
        );
        return [.. PaletteSwap.FindColors(recolored).Select(color => SkiaSharp.SKColor.Parse(color))];
    }

    private static void AssertSimilarColor(string expected, SkiaSharp.SKColor actual)
    {
        var color = SkiaSharp.SKColor.Parse(expected);
        var difference = Math.Abs(actual.Red - color.Red) + Math.Abs(actual.Green - color.Green) + Math.Abs(actual.Blue - color.Blue);
        // The differences of the three channels are added, which leaves room for rounding by 1 in
        // each. Transparency is not compared.
        Assert.InRange(difference, 0, 3);
    }

    [Fact]
    public void ChangingTheDataOfAFigureChangesItsDrawing()
    {
        var drawnAreaOfChest = DrawnAreaMeasurement.DescribeDrawnArea();
        _figure.Data = FigureData.Get("coin");
        Engine.RunFrames();
        Assert.NotEqual(drawnAreaOfChest, DrawnAreaMeasurement.DescribeDrawnArea());
    }

    [Fact]
    public void EachEventOfAClipIsRaisedOncePerLoop()
    {
        List<int> events = [];
        _figure.ClipEventRaised += (_, number) => events.Add(number);
        _figure.PlayClip("with events", loop: true);
        // The clip lasts one second and raises its events after 0, 0.5 and 0.75 seconds.
        Engine.RunFrames(7, 0.25f);
        // Seven frames cover 1.75 seconds. The second loop raises 1 at 1 second, 2 at 1.5 and 3 at
        // 1.75, and an eighth frame would begin a third loop.
        Assert.Equal([1, 2, 3, 1, 2, 3], events);
    }

    [Fact]
    public void AFrozenFigureRaisesNoEvents()
    {
        List<int> events = [];
        _figure.ClipEventRaised += (_, number) => events.Add(number);
        _figure.PlayClip("with events", loop: true);
        Engine.RunFor(2 * ClipSeconds);
        var countBefore = events.Count;
        _figure.IsFrozen = true;
        // The clip would loop twice more in this time, so further events would change the count if
        // freezing did not stop them.
        Engine.RunFor(2 * ClipSeconds);
        Assert.Equal(countBefore, events.Count);
    }

    [Fact]
    public void AFigureMovesAtTheSameSpeedWithFewerUpdatesWhenThePlayerIsIdle()
    {
        const int IdleSeconds = 40,
            UpdatesWhileIdle = 10,
            UpdatesAfterInput = 60;
        var playback = _figure.PlayClip("right", loop: true);
        Engine.RunFor(IdleSeconds);
        // At 10 updates per second, the playback can lag by one step of 0.1 seconds, which the
        // tolerance covers.
        Assert.Equal(IdleSeconds, playback.PlayedSeconds, 0.15f);
        Assert.InRange(CountUpdatesInOneSecond(), UpdatesWhileIdle - 1, UpdatesWhileIdle + 1);
        // Moving the pointer counts as input and ends the idle state, so the next second has more
        // updates.
        Engine.MovePointerTo(ScreenCenter);
        Assert.InRange(CountUpdatesInOneSecond(), UpdatesAfterInput - 10, UpdatesAfterInput);

        // Counts the distinct playback times seen within one second. A frame without an update
        // repeats the previous time, which the set ignores, and PlayedSeconds grows across loops,
        // so no later time equals an earlier one.
        int CountUpdatesInOneSecond()
        {
            HashSet<float> times = [];
            for (var end = Time.RealSeconds + 1; Time.RealSeconds < end; times.Add(playback.PlayedSeconds))
                Engine.RunFrames();
            return times.Count;
        }
    }

    /// <summary>With nine days added, a float would be too imprecise to count single frames.</summary>
    [Fact]
    public void LoopingAnimationsContinueNormallyAfterANineDayPause()
    {
        // This is 777,600 seconds. Floats of that size are 0.0625 apart, so adding a frame of 1/60
        // second would leave the number unchanged.
        const int NineDays = 9 * 86_400;
        var playback = _figure.PlayClip("right", loop: true);
        var tweenSeconds = 0f;
        // Linear easing from 0 to 100 in 100 seconds makes the value equal to the seconds within
        // the loop. The pause is a multiple of 100 seconds, so the measured 10 seconds stay clear
        // of the jump back to 0.
        Tween.AnimateValue(0, 100, 100, seconds => tweenSeconds = seconds).SetEase(Ease.Linear).SetLoops(-1);
        Engine.RunFrames(1);
        Engine.RunFrames(1, NineDays);
        Engine.RunFor(1);
        var (clipBefore, tweenBefore) = (playback.PlayedSeconds, tweenSeconds);
        Engine.RunFor(10);
        Assert.Equal(10, Math.Round(playback.PlayedSeconds - clipBefore));
        Assert.Equal(10, Math.Round(tweenSeconds - tweenBefore));
    }

    [Fact]
    public void ANewSkinReplacesThePreviousOneCompletely()
    {
        const string NewSkin = "hat--feather felt=orange",
            PreviousSkinWithMoreColors = "hat--feather felt=blue trim=teal",
            PreviousSkinWithAnotherPart = "hat--flower trim=teal";
        var newLook = SetSkinsAndTakeScreenshot(NewSkin);
        // A trim color left over from the previous skin would show up as a difference here, and a
        // leftover flower in the next line.
        Assert.Equal(newLook, SetSkinsAndTakeScreenshot(PreviousSkinWithMoreColors, NewSkin));
        Assert.Equal(newLook, SetSkinsAndTakeScreenshot(PreviousSkinWithAnotherPart, NewSkin));
        // Shows that a screenshot reveals the skin at all. Otherwise the equalities above would
        // prove nothing.
        Assert.NotEqual(newLook, SetSkinsAndTakeScreenshot("hat--feather felt=blue"));

        // Each call uses a new hat and destroys it afterwards, so only the given skins affect the
        // picture. A frame is drawn after each skin, so an earlier one really takes effect before
        // it is replaced, and the last screenshot is returned.
        string SetSkinsAndTakeScreenshot(params string[] skins)
        {
            var hat = new Node("Hat", _figure.Node.Parent) { Size = new(400) }.AddComponent<Figure>(component =>
                component.Data = FigureData.Get("hat")
            );
            var screenshot = "";
            foreach (var skin in skins)
            {
                hat.Skin = skin;
                Engine.RunFrames();
                screenshot = Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
            }
            hat.Node.Destroy();
            return screenshot;
        }
    }

    [Fact]
    public void AForearmThatIsMovedToTheFrontTakesItsHandWithIt()
    {
        using var content = new ContentFolderCopy("figures");
        content.WriteFile("figures/one-who-waves.json", $$"""{ "art": "figures/character", "clips": { {{RaisedArmClipsJson}} } }""");
        var friend = new Node("Friend", _figure.Node.Parent) { Size = new(1000, 2000) }.AddComponent<Figure>(component =>
            component.Data = FigureData.Get("one-who-waves")
        );
        var forearmBehind = TakeScreenshotDuring("behind");
        var forearmInFront = TakeScreenshotDuring("in front");
        var forearmAndHandInFront = TakeScreenshotDuring("both in front");
        // The hand moves to the front together with the forearm.
        Assert.Equal(forearmInFront, forearmAndHandInFront);
        // Without a visible difference between these two, the equality above could hold although
        // "front" has no effect.
        Assert.NotEqual(forearmBehind, forearmInFront);

        string TakeScreenshotDuring(string clip)
        {
            friend.PlayClip(clip, loop: true);
            Engine.RunFor(0.5f);
            return Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
        }
    }
}
