namespace Tests.EngineTests;

/// <summary>A chest whose clips move it in one way each.</summary>
public sealed class FigureTests : EngineTest
{
    private const string Clips = """
        "rest": { "duration": 1, "lid.x": "0" },
        "right": { "duration": 1, "lid.x": "30" },
        "far": { "duration": 1, "lid.x": "90" },
        "long": { "figure.x": "0:0 0.5:0", "lid.x": "0:0 2:30", "figure.y": "0:0 1:0" },
        "pose": { "lid.x": "30" },
        "told": { "duration": 1, "events": "0:1 0.5:2 0.75:3" },
        "x": { "duration": 1, "figure.x": "0:0 1:60" },
        "y": { "duration": 1, "figure.y": "0:0 1:60" },
        "scaleX": { "duration": 1, "figure.scaleX": "0:1 1:0.5" },
        "scaleY": { "duration": 1, "figure.scaleY": "0:1 1:0.5" },
        "alpha": { "duration": 1, "figure.alpha": "0:1 1:0" },
        "faint lid": { "lid.alpha": "0.5" },
        "no lid": { "lid.alpha": "0" }
        """;

    private const string Raised = """ "duration": 1, "arm-left.rotation": "100", "forearm-left.rotation": "135" """,
        Waves =
            $$"""
                "behind": { {{Raised}} },
                "in front": { {{Raised}}, "forearm-left.front": "1" },
                "told twice": { {{Raised}}, "forearm-left.front": "1", "hand-left.front": "1" }
                """;

    private readonly Figure _figure;
    private readonly Vector2 _lid;

    public FigureTests()
    {
        // Only once the bench stands: what the game reads as it is loaded is not in the copy.
        using var content = new ContentCopy("figures");
        content.Write("figures/one-way-chest.json", $$"""{ "art": "chest-closed", "clips": { {{Clips}} } }""");
        _figure = new Node("Chest", Probe.NewScreen()) { Size = new Vector2(236, 232) }.AddComponent<Figure>(made =>
            made.Data = FigureData.Get("one-way-chest")
        );
        _lid = Lid;
    }

    private Vector2 Lid => Camera.WorldToScreen(_figure.GetBoneWorldPosition("lid"));

    /// <summary>It grows and shrinks from the middle of its foot.</summary>
    [Theory]
    [InlineData("x", 60, 0, 1, 1)]
    [InlineData("y", 0, -60, 1, 1)]
    [InlineData("scaleX", 58, 0, 0.5f, 1)]
    [InlineData("scaleY", 0, 0, 1, 0.5f)]
    [InlineData("alpha", 0, 0, 0, 0)]
    public void EachChannelMovesItInItsWay(string clip, int right, int up, float width, float height)
    {
        Bench.RunFrames();
        var rest = Ink.Box().Split(' ').Select(float.Parse).ToArray();
        _figure.PlayClip(clip);
        Bench.RunFor(1.2f);
        if (width == 0)
        {
            Assert.Equal("nothing", Ink.Box());
            return;
        }
        var moved = Ink.Box().Split(' ').Select(float.Parse).ToArray();
        Assert.Equal(rest[0] + right, moved[0], 8f);
        Assert.Equal(rest[1] + up, moved[1], 8f);
        Assert.Equal((rest[2] - rest[0]) * width, moved[2] - moved[0], 12f);
        Assert.Equal((rest[3] - rest[1]) * height, moved[3] - moved[1], 12f);
    }

    [Fact]
    public void ItGlidesFromOneClipIntoTheNextAndTheHighestTrackWins()
    {
        _figure.PlayClip("rest", loop: true);
        Bench.RunFor(0.5f);
        _figure.PlayClip("right", loop: true);
        Bench.RunFrames(1, 0.075f);
        AssertNear(_lid + new Vector2(15, 0), Lid, 0.5f);
        Bench.RunFor(0.3f);
        AssertNear(_lid + new Vector2(30, 0), Lid);

        // A mood changes more slowly than a gesture.
        _figure.PlayClip("far", loop: true, track: 1).MixDuration = 0.6f;
        Bench.RunFrames(1, 0.3f);
        AssertNear(_lid + new Vector2(60, 0), Lid, 0.5f);
        Bench.RunFor(0.6f);
        AssertNear(_lid + new Vector2(90, 0), Lid);
        _figure.ClearTrack(1);
        Bench.RunFrames(1, 0.075f);
        AssertNear(_lid + new Vector2(60, 0), Lid, 0.5f);
        Bench.RunFor(0.3f);
        AssertNear(_lid + new Vector2(30, 0), Lid);
    }

    /// <summary>As a customer's face is moved by her body, whichever drawing she has.</summary>
    [Fact]
    public void AFigureMayHangOnePartOnAnother()
    {
        using var content = new ContentCopy("figures");
        content.Write(
            "figures/hung-chest.json",
            """{ "art": "chest-closed", "parents": { "lid": "body" }, "clips": { "right": { "body.x": "30" } } }"""
        );
        _figure.Data = FigureData.Get("hung-chest");
        _figure.PlayClip("right", loop: true);
        Bench.RunFor(0.5f);
        AssertNear(_lid + new Vector2(30, 0), Lid);
    }

    /// <summary>As when its drawing lies in a pack that the player has not fetched.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData("<svg viewBox='0 0 9 9' data-include='events/none'/>")]
    [InlineData("<svg viewBox='0 0 9 9'><g id='hand' data-pivot='left'/></svg>")]
    [InlineData("<svg viewBox='0 0 9 9'><rect id='hand' data-parent='arm' width='9' height='9'/><g id='arm' data-parent='hand'/></svg>")]
    public void ADrawingThatIsMissingOrBrokenCostsAPictureAndNotTheGame(string? drawing)
    {
        using var pack = new ContentCopy("figures");
        pack.Write("content/figures/guest.json", "{ \"art\": \"events/guest\" }");
        if (drawing != null)
            pack.Write("art/events/guest.svg", drawing);
        Packs.ActivateFolders(pack.Folder);
        _figure.Data = FigureData.Get("guest");
        Bench.RunFrames();
        Assert.NotEqual("nothing", Ink.Box());
    }

    [Fact]
    public void APartOfItFadesByItself()
    {
        var looks = new[] { "rest", "faint lid", "no lid" }.Select(clip =>
        {
            _figure.PlayClip(clip, loop: true);
            Bench.RunFor(0.5f);
            return Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
        });
        Assert.Equal(3, looks.Distinct().Count());
    }

    [Fact]
    public void ItCanBeTwiceAsFast()
    {
        _figure.Speed = 2;
        var entry = _figure.PlayClip("x");
        Bench.RunFrames(4, 0.1f);
        Assert.Equal(0.8f, entry.PlayedSeconds, 0.001f);
        entry.Speed = 0.5f;
        Bench.RunFrames(4, 0.1f);
        Assert.Equal(1.2f, entry.PlayedSeconds, 0.001f);
    }

    [Fact]
    public void AClipLastsUntilTheLastOfItsMovementsHasEnded()
    {
        _figure.PlayClip("long");
        Bench.RunFor(2.1f);
        AssertNear(_lid + new Vector2(30, 0), Lid);
        Assert.Equal(2, _figure.GetClipDuration("long"));
    }

    /// <summary>One that takes no time is held. What somebody begins as a clip ends goes before what waits.</summary>
    [Fact]
    public void APoseLastsAndAnAnswerToTheEndOfAClipReplacesWhatWasToFollow()
    {
        _figure.PlayClip("pose", loop: true);
        Bench.RunFor(0.5f);
        AssertNear(_lid + new Vector2(30, 0), Lid);

        _figure.PlayClip("rest");
        _figure.QueueClip("right", loop: true);
        _figure.Completed += entry =>
        {
            if (entry.Name == "rest")
                _figure.PlayClip("far", loop: true);
        };
        Bench.RunFor(2);
        AssertNear(_lid + new Vector2(90, 0), Lid);
        var waiting = _figure.PlayClipToEnd("rest");
        Bench.RunFrames();
        _figure.PlayClip("right");
        Bench.RunFrames();
        Assert.True(waiting.IsCompletedSuccessfully);
        _figure.ClearAllTracks();
        Bench.RunFrames();
        AssertNear(_lid, Lid);
    }

    /// <summary>The main colour becomes the wanted one, and its lights and shadows stay such. What one dye has made is not dyed again.</summary>
    [Fact]
    public void ADyeTakesAlongTheLightsAndShadowsOfItsColour()
    {
        const string Velvet = "#C04060 #E080A0 #601830",
            Metal = "#FFC53E";
        var drawing = string.Concat($"{Velvet} {Metal} #123456".Split(' ').Select(color => $"<path fill=\"{color}\"/>"));
        var dyed = PaletteSwap.ReplaceColors(
            drawing,
            [(new PaletteSwap(on: null, [Velvet]), Metal), (new PaletteSwap(on: null, [Metal]), "#35B8C9")]
        );
        var colors = PaletteSwap.FindColors(dyed).Select(color => SkiaSharp.SKColor.Parse(color)).ToList();
        var light = colors.ConvertAll(color =>
        {
            color.ToHsl(out _, out _, out var value);
            return value;
        });
        foreach (var (i, wanted) in new[] { (0, Metal), (3, "#35B8C9"), (4, "#123456") })
        {
            var (made, should) = (colors[i], SkiaSharp.SKColor.Parse(wanted));
            Assert.InRange(Math.Abs(made.Red - should.Red) + Math.Abs(made.Green - should.Green) + Math.Abs(made.Blue - should.Blue), 0, 3);
        }
        Assert.True(light[1] > light[0] && light[0] > light[2], dyed);
    }

    [Fact]
    public void AnotherFigureCanTakeItsPlace()
    {
        var closed = Ink.Box();
        _figure.Data = FigureData.Get("coin");
        Bench.RunFrames();
        Assert.NotEqual(closed, Ink.Box());
    }

    [Fact]
    public void ASignalComesOnceInEachPassAndNoneWhileItIsFrozen()
    {
        List<int> told = [];
        _figure.ClipEventRaised += (_, number) => told.Add(number);
        _figure.PlayClip("told", loop: true);
        Bench.RunFrames(7, 0.25f);
        Assert.Equal([1, 2, 3, 1, 2, 3], told);
        _figure.IsFrozen = true;
        Bench.RunFrames(8, 0.25f);
        Assert.Equal(6, told.Count);
    }

    /// <summary>While nobody touches anything it moves in larger steps, but no slower.</summary>
    [Fact]
    public void ALoopKeepsItsPaceHoweverLongItPlays()
    {
        var entry = _figure.PlayClip("right", loop: true);
        Bench.RunFor(40);
        Assert.Equal(40, entry.PlayedSeconds, 0.15f);
        Assert.InRange(StepsInASecond(), 9, 11);
        Bench.MoveTo(Middle);
        Assert.InRange(StepsInASecond(), 50, 60);

        var sway = 0f;
        Tween.AnimateValue(0, 100, 100, seconds => sway = seconds).SetEase(Ease.Linear).SetLoops(-1);
        Bench.RunFrames(1);
        // In one frame, a week and two days.
        Bench.RunFrames(1, 9 * 86_400);
        Bench.RunFor(1);
        var (before, swayBefore) = (entry.PlayedSeconds, sway);
        Bench.RunFor(10);
        Assert.Equal((10, 10), (Math.Round(entry.PlayedSeconds - before), Math.Round(sway - swayBefore)));

        int StepsInASecond()
        {
            HashSet<float> times = [];
            for (var due = Time.RealSeconds + 1; Time.RealSeconds < due; times.Add(entry.PlayedSeconds))
                Bench.RunFrames();
            return times.Count;
        }
    }

    /// <summary>As hats do on their stand.</summary>
    [Fact]
    public void OneThatChangesWearsNothingOfBefore()
    {
        const string Plain = "hat--feather felt=orange";
        HashSet<string> looks = [Look(Plain), Look("hat--feather felt=blue trim=teal", Plain), Look("hat--flower trim=teal", Plain)];
        Assert.Single(looks);
        Assert.DoesNotContain(Look("hat--feather felt=blue"), looks);

        string Look(params string[] skins)
        {
            var hat = new Node("Hat", _figure.Node.Parent) { Size = new(400) }.AddComponent<Figure>(made =>
                made.Data = FigureData.Get("hat")
            );
            var picture = "";
            foreach (var skin in skins)
            {
                hat.Skin = skin;
                Bench.RunFrames();
                picture = Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
            }
            hat.Node.Destroy();
            return picture;
        }
    }

    [Fact]
    public void AnArmThatComesToTheFrontBringsItsHand()
    {
        using var content = new ContentCopy("figures");
        content.Write("figures/one-who-waves.json", $$"""{ "art": "figures/character", "clips": { {{Waves}} } }""");
        var friend = new Node("Friend", _figure.Node.Parent) { Size = new(1000, 2000) }.AddComponent<Figure>(made =>
            made.Data = FigureData.Get("one-who-waves")
        );
        var looks = new[] { "behind", "in front", "told twice" }
            .Select(clip =>
            {
                friend.PlayClip(clip, loop: true);
                Bench.RunFor(0.5f);
                return Convert.ToBase64String(Renderer.TakeScreenshot(0.2f));
            })
            .ToList();
        Assert.Equal(looks[1], looks[2]);
        Assert.NotEqual(looks[0], looks[1]);
    }
}
