/*
 * Plays clips on real figures in a running engine and checks the result by the position of a bone,
 * by the drawn area, by comparing screenshots or by the state of the playback. The constructor
 * writes a chest with test clips into a temporary copy of the figures folder, loads it and
 * remembers where its lid rests. A test then starts clips, lets the engine run for a simulated
 * time and compares the lid with that rest position. Tests that need other figures create their
 * own copy, which has to exist until the figure is loaded.
 */
namespace Tests.EngineTests;

/// <summary>Figures are drawings with movable parts. Most tests use a chest with the clips below.</summary>
public sealed class FigureTests : EngineTestBase
{
    /// <summary>
    /// A channel is either one value that is held or a list of "seconds:value" pairs: "0:0 1:60"
    /// goes from 0 to 60 within one second. For "events", the value is the number that is raised.
    /// The channel that determines the length of "long" stands between two shorter ones, so taking
    /// the first or the last one would give a wrong duration.
    /// </summary>
    private const string Clips = """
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
    /// The three clips share the same angles and differ only in what is moved to the front, so a
    /// difference between their screenshots can only come from the drawing order.
    /// </summary>
    private const string RaisedArmPose = """ "duration": 1, "arm-left.rotation": "100", "forearm-left.rotation": "135" """,
        WaveClips =
            $$"""
                "behind": { {{RaisedArmPose}} },
                "in front": { {{RaisedArmPose}}, "forearm-left.front": "1" },
                "both in front": { {{RaisedArmPose}}, "forearm-left.front": "1", "hand-left.front": "1" }
                """;

    private readonly Figure _figure;
    /// <summary>
    /// Where the lid is on the screen before any clip plays. Expected positions are this point plus
    /// the "lid.x" of a clip.
    /// </summary>
    private readonly Vector2 _lidAtRest;

    public FigureTests()
    {
        // Created after the engine has started, because the copy does not contain all files that a start needs.
        using var content = new ContentCopy("figures");
        // Has to be written before FigureData.Get asks for it. The copy is deleted at the end of
        // the constructor, and the tests start with the usual content folder.
        content.Write("figures/one-way-chest.json", $$"""{ "art": "chest-closed", "clips": { {{Clips}} } }""");
        _figure = new Node("Chest", Probe.CreateScreen()) { Size = new Vector2(236, 232) }.AddComponent<Figure>(component =>
            component.Data = FigureData.Get("one-way-chest")
        );
        _lidAtRest = LidPosition;
    }

    /// <summary>
    /// Calculated anew at each access, so it tells where the lid is after the latest frame.
    /// </summary>
    private Vector2 LidPosition => Camera.WorldToScreen(_figure.GetBoneWorldPosition("lid"));

    /// <summary>The scale is relative to the middle of the lower edge.</summary>
    [Theory]
    [InlineData("x", 60, 0, 1, 1)]
    [InlineData("y", 0, -60, 1, 1)]
    [InlineData("scaleX", 58, 0, 0.5f, 1)]
    [InlineData("scaleY", 0, 0, 1, 0.5f)]
    public void AClipCanMoveAndScaleTheWholeFigure(
        string clip,
        int leftEdgeShift,
        int lowerEdgeShift,
        float widthFactor,
        float heightFactor
    )
    {
        Engine.RunFrames();
        // The four numbers are the left, lower, right and upper edge. Halving the width around the
        // middle moves the left edge by a quarter of the width, which is why "scaleX" expects
        // about 58 for a chest that is 236 wide.
        var rest = DrawnArea.Measure().Split(' ').Select(float.Parse).ToArray();
        _figure.PlayClip(clip);
        // Longer than the clip, which lasts one second and does not loop. The figure has to keep
        // the last values after the end.
        Engine.RunFor(1.2f);

        var moved = DrawnArea.Measure().Split(' ').Select(float.Parse).ToArray();
        // The area is measured on a screenshot at a quarter of the size, where one pixel covers 4
        // units. The tolerances of 8 and 12 are therefore two and three pixels.
        Assert.Equal(rest[0] + leftEdgeShift, moved[0], 8f);
        // A positive "figure.y" moves the figure down, while measured heights count upwards. A
        // value of 60 thus lowers the edge by 60.
        Assert.Equal(rest[1] + lowerEdgeShift, moved[1], 8f);
        Assert.Equal((rest[2] - rest[0]) * widthFactor, moved[2] - moved[0], 12f);
        Assert.Equal((rest[3] - rest[1]) * heightFactor, moved[3] - moved[1], 12f);
    }

    [Fact]
    public void AClipCanFadeOutTheWholeFigure()
    {
        Engine.RunFrames();
        // Without this check, a chest that was never drawn would pass the test, too.
        Assert.NotEqual("nothing", DrawnArea.Measure());
        _figure.PlayClip("alpha");
        Engine.RunFor(1.2f);
        Assert.Equal("nothing", DrawnArea.Measure());
    }

    [Fact]
    public void AFigureBlendsFromOneClipToTheNext()
    {
        _figure.PlayClip("rest", loop: true);
        Engine.RunFor(0.5f);
        _figure.PlayClip("right", loop: true);
        // One single frame of 0.075 seconds. The lid is then at 15, halfway from 0 to 30, which
        // fits a default blending time of 0.15 seconds.
        Engine.RunFrames(1, 0.075f);
        AssertNear(_lidAtRest + new Vector2(15, 0), LidPosition, 0.5f);
        Engine.RunFor(0.3f);
        AssertNear(_lidAtRest + new Vector2(30, 0), LidPosition);
    }

    [Fact]
    public void AClipOnAHigherTrackReplacesTheLowerOneAndCanHaveItsOwnBlendingTime()
    {
        _figure.PlayClip("right", loop: true);
        Engine.RunFor(0.5f);

        // The blending time is set on the returned playback before the next frame. After 0.3 of
        // 0.6 seconds, the lid is halfway between 30 and 90, at 60.
        _figure.PlayClip("far", loop: true, track: 1).MixDuration = 0.6f;
        Engine.RunFrames(1, 0.3f);
        AssertNear(_lidAtRest + new Vector2(60, 0), LidPosition, 0.5f);
        Engine.RunFor(0.6f);
        AssertNear(_lidAtRest + new Vector2(90, 0), LidPosition);
        _figure.ClearTrack(1);
        // Blending back takes the default time again, not the 0.6 seconds of the removed clip: the
        // lid is already halfway, at 60, after 0.075 seconds.
        Engine.RunFrames(1, 0.075f);
        AssertNear(_lidAtRest + new Vector2(60, 0), LidPosition, 0.5f);
        Engine.RunFor(0.3f);
        AssertNear(_lidAtRest + new Vector2(30, 0), LidPosition);
    }

    /// <summary>For example, the body of a customer moves the face.</summary>
    [Fact]
    public void APartOfAFigureMovesWithTheParentThatItsFileDeclares()
    {
        using var content = new ContentCopy("figures");
        // The clip moves only the body. The lid can reach 30 only if it follows the parent that is
        // declared here.
        content.Write(
            "figures/hung-chest.json",
            """{ "art": "chest-closed", "parents": { "lid": "body" }, "clips": { "right": { "body.x": "30" } } }"""
        );
        _figure.Data = FigureData.Get("hung-chest");
        _figure.PlayClip("right", loop: true);
        Engine.RunFor(0.5f);
        AssertNear(_lidAtRest + new Vector2(30, 0), LidPosition);
    }

    /// <summary>The drawing may be in a pack that was not downloaded yet.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("<svg viewBox='0 0 9 9' data-include='events/none'/>")]
    [InlineData("<svg viewBox='0 0 9 9'><g id='hand' data-pivot='left'/></svg>")]
    [InlineData("<svg viewBox='0 0 9 9'><rect id='hand' data-parent='arm' width='9' height='9'/><g id='arm' data-parent='hand'/></svg>")]
    public void AFigureWithAMissingOrInvalidDrawingShowsAPlaceholder(string? drawing)
    {
        // The copy also serves as the folder of a pack, with "content" and "art" inside it. The
        // data of the guest is present in each case, while the drawing is absent, includes another
        // one, has a word as its pivot or has two parts that are each other's parent.
        using var pack = new ContentCopy("figures");
        pack.Write("content/figures/guest.json", "{ \"art\": \"events/guest\" }");
        if (drawing != null)
            pack.Write("art/events/guest.svg", drawing);
        Packs.ActivateFolders(pack.Folder);
        _figure.Data = FigureData.Get("guest");
        Engine.RunFrames();
        Assert.NotEqual("nothing", DrawnArea.Measure());
    }

    [Fact]
    public void APartOfAFigureCanFadeAlone()
    {
        // The query is lazy. Distinct goes through it once, so each clip is played and
        // photographed once, in this order. Going through it again would play the clips again.
        var screenshots = new[] { "rest", "faint lid", "no lid" }.Select(clip =>
        {
            _figure.PlayClip(clip, loop: true);
            Engine.RunFor(0.5f);
            return Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
        });
        Assert.Equal(3, screenshots.Distinct().Count());
    }

    [Fact]
    public void TheSpeedsOfAFigureAndOfItsClipAreMultiplied()
    {
        _figure.Speed = 2;
        var playback = _figure.PlayClip("x");
        Engine.RunFrames(4, 0.1f);
        // The figure runs at double speed, so 0.4 seconds count as 0.8. With the clip at half
        // speed, the next 0.4 seconds add only 0.4, which makes 1.2. The played time thus
        // continues beyond the one second that the clip lasts.
        Assert.Equal(2 * 0.4f, playback.PlayedSeconds, 0.001f);
        playback.Speed = 0.5f;
        Engine.RunFrames(4, 0.1f);
        Assert.Equal(2 * 0.4f + 2 * 0.5f * 0.4f, playback.PlayedSeconds, 0.001f);
    }

    [Fact]
    public void AClipWithoutADurationIsAsLongAsItsLongestChannel()
    {
        _figure.PlayClip("long");
        Engine.RunFor(2.1f);
        AssertNear(_lidAtRest + new Vector2(30, 0), LidPosition);
        Assert.Equal(2, _figure.GetClipDuration("long"));
    }

    [Fact]
    public void AClipWithoutMovementIsHeldAsAPose()
    {
        // This clip has neither a duration nor a channel with times, so looping must not depend on
        // a length.
        _figure.PlayClip("pose", loop: true);
        Engine.RunFor(0.5f);
        AssertNear(_lidAtRest + new Vector2(30, 0), LidPosition);
    }

    [Fact]
    public void AClipThatIsStartedWhenAnotherEndsReplacesTheQueuedOne()
    {
        _figure.PlayClip("rest");
        _figure.QueueClip("right", loop: true);
        _figure.ClipRoundCompleted += entry =>
        {
            // The check of the name keeps the handler from starting "far" again when another clip
            // completes a round. The lid has to end at 90, not at the 30 of the queued clip.
            if (entry.Name == "rest")
                _figure.PlayClip("far", loop: true);
        };
        Engine.RunFor(2);
        AssertNear(_lidAtRest + new Vector2(90, 0), LidPosition);
    }

    [Fact]
    public void WaitingForAClipEndsWhenAnotherOneReplacesIt()
    {
        // Deliberately not awaited, because the clip must be replaced while the task is still
        // pending. A task that is never completed would leave its caller waiting forever.
        var waiting = _figure.PlayClipToEnd("rest");
        Engine.RunFrames();
        _figure.PlayClip("right");
        Engine.RunFrames();
        Assert.True(waiting.IsCompletedSuccessfully);
    }

    [Fact]
    public void ClearingAllTracksReturnsAFigureToItsRestPosition()
    {
        _figure.PlayClip("right", loop: true);
        Engine.RunFor(0.5f);
        _figure.ClearAllTracks();
        // The lid is back at once. Unlike after ClearTrack, no time for blending passes here.
        Engine.RunFrames();
        AssertNear(_lidAtRest, LidPosition);
    }

    /// <summary>
    /// The palette has a main color, a lighter and a darker one. A color that one swap has produced is not replaced by another swap.
    /// </summary>
    [Fact]
    public void APaletteSwapReplacesTheMainColorAndKeepsLighterAndDarkerShades()
    {
        const string Velvet = "#C04060 #E080A0 #601830",
            Metal = "#FFC53E";
        var drawing = string.Concat($"{Velvet} {Metal} #123456".Split(' ').Select(color => $"<path fill=\"{color}\"/>"));
        // The first swap turns the main velvet color into the metal color, which the second swap
        // looks for. Index 0 must still be metal afterwards, while the path at index 3, which was
        // metal from the start, gets the new color.
        var recolored = PaletteSwap.ReplaceColors(
            drawing,
            [(new PaletteSwap(on: null, [Velvet]), Metal), (new PaletteSwap(on: null, [Metal]), "#35B8C9")]
        );
        var colors = PaletteSwap.FindColors(recolored).Select(color => SkiaSharp.SKColor.Parse(color)).ToList();
        var lightness = colors.ConvertAll(color =>
        {
            color.ToHsl(out _, out _, out var value);
            return value;
        });
        foreach (var (i, expectedColor) in new[] { (0, Metal), (3, "#35B8C9"), (4, "#123456") })
        {
            var (actual, expected) = (colors[i], SkiaSharp.SKColor.Parse(expectedColor));
            var difference =
                Math.Abs(actual.Red - expected.Red) + Math.Abs(actual.Green - expected.Green) + Math.Abs(actual.Blue - expected.Blue);
            // The differences of the three channels are added up, and a total of 3 leaves room for
            // rounding.
            Assert.InRange(difference, 0, 3);
        }
        // The exact shades are not prescribed, only that the second color is lighter and the third
        // one darker than the main color.
        Assert.True(lightness[1] > lightness[0] && lightness[0] > lightness[2], recolored);
    }

    [Fact]
    public void ChangingTheDataOfAFigureChangesItsDrawing()
    {
        var closed = DrawnArea.Measure();
        _figure.Data = FigureData.Get("coin");
        Engine.RunFrames();
        // Compares only the edges of the drawn area, so the two drawings have to differ in their
        // extent, not just in color.
        Assert.NotEqual(closed, DrawnArea.Measure());
    }

    [Fact]
    public void EachEventOfAClipIsRaisedOncePerLoopUnlessTheFigureIsFrozen()
    {
        List<int> events = [];
        _figure.ClipEventRaised += (_, number) => events.Add(number);
        _figure.PlayClip("with events", loop: true);
        // Seven frames reach 1.75 seconds: the events at 0, 0.5 and 0.75 in the first round and
        // those at 1, 1.5 and 1.75 in the second. The event at 0 must not be skipped although the
        // first frame already leads beyond it.
        Engine.RunFrames(7, 0.25f);
        Assert.Equal([1, 2, 3, 1, 2, 3], events);
        _figure.IsFrozen = true;
        // Two more seconds would raise six more events if the figure were not frozen.
        Engine.RunFrames(8, 0.25f);
        Assert.Equal(6, events.Count);
    }

    [Fact]
    public void AFigureIsUpdatedLessOftenButNoSlowerWhenThePlayerIsIdle()
    {
        var playback = _figure.PlayClip("right", loop: true);
        // Nobody touches the pointer for 40 seconds. The figure is then updated about ten times
        // per second, with longer steps, so the played time may deviate by little more than one
        // such step.
        Engine.RunFor(40);
        Assert.Equal(40, playback.PlayedSeconds, 0.15f);
        Assert.InRange(CountUpdatesInOneSecond(), 9, 11);
        Engine.MovePointerTo(ScreenCenter);
        Assert.InRange(CountUpdatesInOneSecond(), 50, 60);

        int CountUpdatesInOneSecond()
        {
            HashSet<float> times = [];
            // Adds the played time after each frame. The set ignores repeated values, so its size
            // is the number of frames in which the figure has moved on.
            for (var end = Time.RealSeconds + 1; Time.RealSeconds < end; times.Add(playback.PlayedSeconds))
                Engine.RunFrames();
            return times.Count;
        }
    }

    /// <summary>The played time must not lose its precision.</summary>
    [Fact]
    public void LoopingAnimationsContinueNormallyAfterAFrameOfNineDays()
    {
        // 777,600 seconds. At this size, neighboring float values are 0.0625 apart, so adding a
        // frame of a sixtieth of a second to such a float would change nothing and the animation
        // would stand still.
        const int NineDays = 9 * 86_400;
        var playback = _figure.PlayClip("right", loop: true);
        var tweenSeconds = 0f;
        // Rises by one per second, so its value can be read as seconds. Nine days are exactly
        // 7,776 rounds of 100 seconds, so it does not start over while the next seconds are
        // measured.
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
        const string Plain = "hat--feather felt=orange";
        // The three hats end with the same skin but wear different ones before it. A leftover
        // color or flower would add a second screenshot to the set.
        HashSet<string> looks =
        [
            DrawHat(Plain),
            DrawHat("hat--feather felt=blue trim=teal", Plain),
            DrawHat("hat--flower trim=teal", Plain),
        ];
        Assert.Single(looks);
        // Proves that a different felt is visible on the screenshots at all.
        Assert.DoesNotContain(DrawHat("hat--feather felt=blue"), looks);

        // Puts on one skin after the other and returns a screenshot of the last one.
        string DrawHat(params string[] skins)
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
            // Otherwise, this hat would still be on the screen when the next one is photographed.
            hat.Node.Destroy();
            return screenshot;
        }
    }

    [Fact]
    public void AForearmThatIsMovedToTheFrontTakesItsHandWithIt()
    {
        using var content = new ContentCopy("figures");
        content.Write("figures/one-who-waves.json", $$"""{ "art": "figures/character", "clips": { {{WaveClips}} } }""");
        var friend = new Node("Friend", _figure.Node.Parent) { Size = new(1000, 2000) }.AddComponent<Figure>(component =>
            component.Data = FigureData.Get("one-who-waves")
        );
        var screenshots = new[] { "behind", "in front", "both in front" }
            .Select(clip =>
            {
                friend.PlayClip(clip, loop: true);
                Engine.RunFor(0.5f);
                return Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
            })
            .ToList();
        // Moving the hand explicitly changes nothing, so it has already come along with the
        // forearm. The next check shows that the order matters in this pose. Without it, the test
        // would also pass if "front" had no effect.
        Assert.Equal(screenshots[1], screenshots[2]);
        Assert.NotEqual(screenshots[0], screenshots[1]);
    }
}
