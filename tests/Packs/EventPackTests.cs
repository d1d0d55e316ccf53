/*
 * Starts a headless game again after its player has joined an event, while a test host offers
 * changed packs. The constructor places an item, closes the game and redirects downloads to the
 * host, and the tests steer the answers through the host's Spoil function. New art must hold the
 * game on the splash screen if it cannot be fetched, whereas a changed built-in file or a slow
 * host must not. The last class checks that art for an event without a running handler is fetched
 * as well.
 */
using Tests.RecurringEventsTests;

namespace Tests.PacksTests;

/// <summary>An event that the player has begun gets new things in a pack.</summary>
public sealed class EventPackTests : IDisposable
{
    private const string Label = "feature_1";

    private readonly PackHost _host = new();
    private readonly EventWeek _game = new EventWeek().Join();
    private readonly string _item;

    public EventPackTests()
    {
        // The set id comes from the running event's handler, so it must be read before Close. The
        // tests later compare this text with the entity found at 3, 3.
        _item = $"{((IItemCurrencyHandler)_game.Handler).GetCurrencyItemSetId()}_2";
        _game.PutItem(_item, 3, 3);
        _game.RunFor(4);
        _game.Close();
        Settings.Overrides["AddressableCdnHost"] = _host.Address;
    }

    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void The_board_waits_for_them_and_keeps_the_events_items()
    {
        _host.Put(Label, "art/events/pinata/hat.svg", File.ReadAllText(Sprite.FindPath("coin")!)).Publish();
        // Only the catalog gets through and every other file yields null, so the game can learn of
        // the new art but not load it.
        _host.Spoil = (name, bytes) => name == "catalog" ? bytes : null;
        GameBoot.StartGame();
        _game.RunUntil(() => HeadlessEngine.FindVisibleNode("DownloadCharacterPopup/ContinueButton") != null);
        _game.RunFor(30);
        Assert.Equal("splash", _game.ScreenName);
        // It lies in the light, and all else in the shade.
        var (shade, paper) = (
            HeadlessEngine.FindVisibleNode("DownloadCharacterPopup/ClickBlocker"),
            HeadlessEngine.FindVisibleNode("DownloadCharacterPopup/Frame")
        );
        Assert.True(shade!.GetComponent<Sorting>()?.Order < paper!.GetComponent<Sorting>()!.Order);

        // Has to be replaced before the tap, or the continued download would again get nothing.
        _host.Spoil = (_, bytes) => bytes;
        _game.Tap("DownloadCharacterPopup/ContinueButton");
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(_item, $"{_game.FindItem(3, 3)?.Entity}");
        Assert.True(_game.Handler.IsInitialized);
        // Checked without further waiting: once input is accepted, the art must already be there.
        Assert.True(Sprite.Exists("events/pinata/hat"));
    }

    [Fact]
    public void A_new_look_for_what_ships_keeps_nobody_out()
    {
        // One more newline makes the file differ from the shipped one while its JSON means the
        // same.
        _host.Put(Label, "content/events/1/event.json", Assets.ReadText("events/1/event.json") + "\n").Publish();
        _host.Spoil = (name, bytes) => name == "catalog" ? bytes : null;
        _game.Start();
        Assert.Equal(_item, $"{_game.FindItem(3, 3)?.Entity}");
        Assert.True(_game.Handler.IsInitialized);
    }

    [Fact]
    public void A_host_that_answers_late_keeps_nobody_waiting_and_its_things_come_all_the_same()
    {
        const string Soon = "events/soon.json";
        _host
            .Put(Label, "art/events/pinata/hat.svg", File.ReadAllText(Sprite.FindPath("coin")!))
            .Put("soon", $"content/{Soon}", "1")
            .Publish();
        using var isAwake = new ManualResetEventSlim();
        // Holds back each answer, the catalog included, until the test sets the event, then passes
        // the bytes on unchanged.
        _host.Spoil = (_, bytes) =>
        {
            isAwake.Wait();
            return bytes;
        };
        // Inline jobs would wait on the very thread that has to set the event further down.
        BackgroundJobs.RunsInline = false;
        GameBoot.StartGame();
        StepUntil(() => _game.AcceptsInput, limit: 4);
        Assert.True(_game.Handler.IsInitialized);
        // Input was accepted before the art came, so the start did not depend on it.
        Assert.False(Sprite.Exists("events/pinata/hat"));

        // Also what is not needed yet.
        _game.Master.ContentDownloader.AddRequest(
            new(77, "soon") { ContentDownloadType = ContentDownloadType.SplashBackground, IsContentAvailable = () => Assets.Exists(Soon) }
        );
        // Released only after the second request, so both downloads have to finish during play.
        isAwake.Set();
        StepUntil(() => Sprite.Exists("events/pinata/hat") && Assets.Exists(Soon), limit: 200);
    }

    /// <summary>Leaves other threads the time that a frame really takes.</summary>
    private void StepUntil(Func<bool> condition, float limit) =>
        _game.RunUntil(
            () =>
            {
                Thread.Sleep(20);
                return condition();
            },
            limit
        );
}

/// <summary>An event that begins tomorrow.</summary>
public sealed class ComingEventPackTests
{
    /// <summary>
    /// The art must arrive after a visit to the home screen, and the handler must still be null by
    /// then, which shows that the event itself is not running.
    /// </summary>
    [Fact]
    public void Its_content_is_fetched_today()
    {
        using var host = new PackHost();
        host.Put("feature_1", "art/events/pinata/hat.svg", File.ReadAllText(Sprite.FindPath("coin")!)).Publish();
        using var game = new HeadlessGame();
        Settings.Overrides["AddressableCdnHost"] = host.Address;
        HeadlessEngine.EnableFeatures("PinataParty");
        game.ReturnAt(9);
        game.Tap("HomeButton");
        game.RunUntil(() => Sprite.Exists("events/pinata/hat"));
        Assert.Null(CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>());
    }
}
