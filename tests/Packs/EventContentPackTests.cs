/*
 * Plays a headless game against a content host run by the test, to see which newly published files
 * hold up the game start. The constructor leaves behind a closed game whose player has joined the
 * event and owns a marked item, and points the download address to the host. Each test then
 * publishes packs, decides how the host answers, starts the game again and checks the screen, the
 * sprites and the kept item. The last class covers an event that has not begun, where the content
 * must arrive without an event handler.
 */
using Tests.RecurringEventsTests;

namespace Tests.PacksTests;

/// <summary>The developers publish new files for an event that the player has already joined.</summary>
public sealed class EventContentPackTests : IDisposable
{
    /// <summary>
    /// Sprites are looked up without folder prefix and extension: this one is published as
    /// art/events/pinata/hat.svg.
    /// </summary>
    private const string PackLabel = "feature_1",
        NameOfNewlyPublishedSprite = "events/pinata/hat";

    /// <summary>Events use the same download popup as characters.</summary>
    private const string DownloadButtonPath = "DownloadContentPopup/ContinueButton";

    private readonly ContentPackHost _host = new();
    private readonly WeeklyEventTestGame _game = new WeeklyEventTestGame().JoinEvent();
    private readonly string _eventItemCode;

    /// <summary>
    /// xUnit creates a new instance for each test, so each one starts from its own joined and
    /// closed game. The address is set after Close, so only the next start has to use the host.
    /// </summary>
    public EventContentPackTests()
    {
        _eventItemCode = $"{((IEventWithCurrencyItems)_game.Handler).GetCurrencyItemSetId()}_2";
        _game.PutItem(_eventItemCode, 3, 3);
        _game.RunFor(4);
        _game.Close();
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = _host.Url;
    }

    public void Dispose()
    {
        // The game goes first, so that the host outlives whatever still requests files from it.
        _game.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void TheGameStartWaitsForNewSpritesOfAnEventThatThePlayerHasJoined()
    {
        PublishNewSpriteAndStartUntilDownloadPopupOpens();
        // The popup alone would not prove that the start is blocked, so the game runs on and must
        // still show the splash screen.
        const int LongWait = 30;
        _game.RunFor(LongWait);
        Assert.Equal("splash", _game.ScreenName);

        // Files must be obtainable before the tap that lets the download go on.
        _host.EnableFileDownloads();
        _game.Tap(DownloadButtonPath);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.True(Sprite.Exists(NameOfNewlyPublishedSprite));
        AssertEventContinuesAfterRestart();
    }

    [Fact]
    public void TheDownloadPopupIsInFrontOfItsDarkBackground()
    {
        PublishNewSpriteAndStartUntilDownloadPopupOpens();
        var background = HeadlessEngine.FindVisibleNode("DownloadContentPopup/ClickBlocker");
        var frame = HeadlessEngine.FindVisibleNode("DownloadContentPopup/Frame");
        // If the background has no Sorting, the comparison with null is false and the test fails.
        Assert.True(background!.GetComponent<Sorting>()?.Order < frame!.GetComponent<Sorting>()!.Order);
    }

    private void PublishNewSpriteAndStartUntilDownloadPopupOpens()
    {
        // The coin's drawing is only filler, as the tests ask whether the new name exists.
        // Publishing before downloads are disabled leaves the game with a pack it knows of but
        // cannot fetch.
        _host.AddFile(PackLabel, $"art/{NameOfNewlyPublishedSprite}.svg", File.ReadAllText(Sprite.FindSvgFilePath("coin")!)).PublishPacks();
        _host.DisableFileDownloads();
        GameBoot.StartGame();
        _game.RunUntil(() => HeadlessEngine.FindVisibleNode(DownloadButtonPath) != null);
    }

    [Fact]
    public void TheGameStartDoesNotWaitForANewVersionOfABuiltInFile()
    {
        // The added newline changes the file's bytes but not its JSON meaning. Downloads stay
        // disabled, so the start can only succeed with the built-in version.
        _host.AddFile(PackLabel, "content/events/1/event.json", Assets.ReadText("events/1/event.json") + "\n").PublishPacks();
        _host.DisableFileDownloads();
        _game.Start();
        AssertEventContinuesAfterRestart();
    }

    [Fact]
    public void TheGameStartsBeforeTheFilesOfASlowHostArrive()
    {
        const string LaterEventFile = "events/soon.json";
        _host
            .AddFile(PackLabel, $"art/{NameOfNewlyPublishedSprite}.svg", File.ReadAllText(Sprite.FindSvgFilePath("coin")!))
            .AddFile("soon", $"content/{LaterEventFile}", "1")
            .PublishPacks();
        using var canRespond = new ManualResetEventSlim();
        LetHostWaitFor(canRespond);
        // Jobs on the calling thread would block in the host's Wait, and that same thread has to
        // call Set later.
        BackgroundJobs.RunsJobsOnCallingThread = false;
        GameBoot.StartGame();
        RunInRealTimeUntil(() => _game.AcceptsInput, maxSeconds: 4);
        Assert.True(_game.Handler.IsAvailable);
        // The missing sprite proves that the game accepted input while the host was still holding
        // back its answers.
        Assert.False(Sprite.Exists(NameOfNewlyPublishedSprite));

        // The download of the new sprite and that of a later event both continue while the player plays.
        RequestLaterEvent();
        canRespond.Set();
        RunInRealTimeUntil(() => Sprite.Exists(NameOfNewlyPublishedSprite) && Assets.Exists(LaterEventFile), maxSeconds: 200);

        void LetHostWaitFor(ManualResetEventSlim signal) =>
            _host.ResponseTransformer = (_, bytes) =>
            {
                // Once set, the event stays set, so later responses pass without waiting.
                signal.Wait();
                return bytes;
            };

        void RequestLaterEvent() =>
            _game.GameRoot.ContentDownloader.AddContentRequest(
                new(77, "soon")
                {
                    DownloadTiming = ContentDownloadTiming.SplashBackground,
                    IsContentAvailable = () => Assets.Exists(LaterEventFile),
                }
            );
    }

    /// <summary>
    /// The item placed before the game was closed must be back on its square, and the event must be
    /// usable.
    /// </summary>
    private void AssertEventContinuesAfterRestart()
    {
        Assert.Equal(_eventItemCode, $"{_game.FindItem(3, 3)?.Entity}");
        Assert.True(_game.Handler.IsAvailable);
    }

    /// <summary>The download runs on other threads, which need real time.</summary>
    private void RunInRealTimeUntil(Func<bool> condition, float maxSeconds) =>
        _game.RunUntil(
            () =>
            {
                // At 20 milliseconds per check, 50 checks leave the download threads at least one
                // real second.
                Thread.Sleep(20);
                return condition();
            },
            maxSeconds
        );
}

public sealed class UpcomingEventContentPackTests
{
    [Fact]
    public void ThePackOfAnEventIsDownloadedTheDayBeforeItStarts()
    {
        using var host = new ContentPackHost();
        host.AddFile("feature_1", "art/events/pinata/hat.svg", File.ReadAllText(Sprite.FindSvgFilePath("coin")!)).PublishPacks();
        using var game = new HeadlessGame();
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = host.Url;
        HeadlessGame.EnableGameFeatures("PinataParty");
        // Tests begin on the day before the piñata party.
        game.StartAtLevel(9);
        game.Tap("HomeButton");
        game.RunUntil(() => Sprite.Exists("events/pinata/hat"));
        // Looked up only after the sprite has arrived, so a null handler shows that the download
        // came before the event.
        var runningEvent = CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>();
        Assert.Null(runningEvent);
    }
}
