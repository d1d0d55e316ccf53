using Tests.DiariesTests;

namespace Tests.StartupTests;

public sealed class OpeningTests : IDisposable
{
    private readonly HeadlessGame _game = new(hasTutorials: true);

    private static CinematicView? Scene => Node.Root.GetComponentsInChildren<CinematicView>(activeOnly: true).FirstOrDefault();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_opening_scene_comes_once_and_is_no_part_of_the_loading_time()
    {
        GameBoot.StartGame();
        _game.RunUntil(() => Scene != null);
        var began = Time.RealSeconds;
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.InRange(Time.RealSeconds - began, 7, 8.5);
        Assert.InRange(double.Parse(_game.LogMessages.Last(line => line.Contains("Ready to play after")).Split(' ')[^2]), 0, 2);

        _game.RunFor(5);
        Assert.Null(Scene);
        _game.Close();
        GameBoot.StartGame();
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Single(_game.LogMessages, line => line.Contains("CinematicView TryPlayCinematicVideo enableVideo: True"));
    }

    [Fact]
    public void Who_has_to_wait_for_the_first_answers_sees_it_meanwhile()
    {
        _game.StartFakeServices().ConfigurationState = ServiceState.Slow;
        GameBoot.StartGame();
        _game.RunUntil(() => Scene != null);
        Assert.False(ConfigClient.AreFeaturesActivated);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Null(Scene);
        Assert.Single(_game.LogMessages, line => line.Contains("CinematicView TryPlayCinematicVideo enableVideo: True"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void It_can_be_left_after_two_seconds(bool byKey)
    {
        GameBoot.StartGame();
        _game.RunUntil(() => Scene != null);
        _game.PressKey(Key.Escape);
        _game.RunFor(CinematicView.SkippableAfterSeconds - 0.3f);
        Assert.Null(HeadlessEngine.FindVisibleNode("SkipButton"));
        Assert.NotNull(Scene);
        _game.RunFor(0.8f);
        if (byKey)
            _game.PressKey(Key.Escape);
        else
            _game.Tap("SkipButton");
        _game.RunFor(1);
        Assert.True(_game.AcceptsInput);
    }

    /// <summary>Mark, opening scene, title, bar and its lines come and go in their order, and each comes once.</summary>
    [Theory]
    [InlineData("new")]
    [InlineData("known")]
    [InlineData("restarted")]
    public void EachPartOfALongWaitHasItsTurn(string player)
    {
        if (player != "new")
            _game.Start().SkipIntroductions();
        if (player == "known")
            _game.Close();
        _game.StartFakeServices().SetAllStates(ServiceState.Slow);
        if (player == "restarted")
            _game.Master.RestartApp();
        else
            GameBoot.StartGame();

        var (story, seen, lines) = (new StringWriter(), new HashSet<string>(), new List<string>());
        _game.FrameCompleted += Look;
        // Who knows the game waits for no answers, but her computer may be slow.
        for (var frames = 0; !_game.AcceptsInput && frames < 3000; frames++)
            _game.RunFrames(1, player == "known" ? 0.1f : 1 / 60f);
        Diary.Compare($"wait {player}", story.ToString());

        void Look()
        {
            if (_game.Master?.SplashScreen is not { Node.IsActiveInTree: true } splash)
                return;
            // What is still growing is not there yet.
            var isGrowing = splash.Title.Scale.X < 0.95f;
            var now = Seen.All(except: node =>
                    !node.IsSelfOrDescendantOf(splash.Node) || (isGrowing && node.IsSelfOrDescendantOf(splash.Title))
                )
                .Where(part => part.Strength > 0.9f)
                .Select(Tell)
                .ToHashSet();
            foreach (var part in seen.Except(now).Order(StringComparer.Ordinal))
                story.WriteLine($"- {part}");
            foreach (var part in now.Except(seen).Order(StringComparer.Ordinal))
                story.WriteLine($"+ {part}");
            seen = now;

            string Tell(Seen part)
            {
                if (part.Visual != splash.BarText)
                    return $"{part.Visual.Node.Parent?.Name}/{part.Visual.Node.Name}";
                // Which line it is, is drawn by lot.
                var line = Diary.Plain(splash.BarText.Text);
                if (lines.LastOrDefault() != line)
                    lines.Add(line);
                return $"line {lines.Count}";
            }
        }
    }

    [Theory]
    [NeedsFonts]
    [InlineData("", null)]
    [InlineData("https://ribbonroom.example/terms", "https://ribbonroom.example/terms")]
    public void The_terms_are_a_link_only_where_there_is_a_page(string address, string? opened)
    {
        string? last = null;
        Device.UrlOpener = each => last = each;
        Settings.Overrides["TermsOfServiceUrl"] = address;
        GameBoot.StartGame();
        _game.RunUntil(() => Scene != null);
        _game.RunFor(0.5f);
        var line = Scene!.Node.GetComponentsInChildren<TermsText>(activeOnly: true).Single();
        for (var x = -500; x <= 500; x += 20)
            _game.Tap(Camera.WorldToScreen(line.Node.LocalToWorld(new Vector2(x, 0))));
        Assert.Equal(opened, last);
    }
}
