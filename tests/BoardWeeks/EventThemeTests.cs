/*
 * Runs the game without a display through BoardWeekTestGame and checks which sprites and music it
 * uses while an event is on. The theme tests gather the sprites on screen and compare their names
 * with the default sprites that the view files mark as replaceable. The music tests compare the
 * clip requested from the music player on the home screen and on the event's board. Most settings
 * are changed directly on the game's live theme, config, save or board objects, and this has to
 * happen before the screen that reads them opens.
 */
using System.Reflection;
using System.Xml.Linq;

namespace Tests.BoardWeeksTests;

public class EventThemeTests
{
    /// <summary>A sprite without a name differs from every sprite of the game.</summary>
    private static readonly Sprite PlaceholderForEventThemeSprites = Sprite.CreateFromPng(Sprite.Get("well").ToPng())!;

    /// <summary>
    /// Collects the sprites that the views show until a theme replaces them. An element counts if
    /// its class attribute, split at spaces, contains the exact word EventThemeApplier, so "Title
    /// EventThemeApplier" matches but "EventThemeApplierX" does not. Elements without a sprite
    /// attribute are dropped, so the set holds no null. New views are covered without a change
    /// here.
    /// </summary>
    private static readonly HashSet<string> DefaultThemeSpriteNames =
    [
        .. Assets
            .ListFiles("views", "*.xml")
            .SelectMany(file => XDocument.Parse(Assets.ReadText(file)).Descendants())
            .Where(element => ((string?)element.Attribute("class"))?.Split(' ').Contains(nameof(EventThemeApplier)) == true)
            .Select(element => (string?)element.Attribute("sprite"))
            .OfType<string>(),
    ];

    /// <summary>
    /// Walks through the event in the order a player meets it, and each step relies on the state
    /// that the one before left behind. The fixed running times let popups open or close before the
    /// next check or tap.
    /// </summary>
    [Fact]
    public void EachScreenAndPopupOfAnEventUsesItsTheme()
    {
        using var game = new BoardWeekTestGame(developer: true);
        // The loop below changes this object in place, so it must run before the themed screens
        // are checked. GetFields returns public fields only, and nested theme objects are not
        // searched, so each has to be listed.
        var theme = game.GameRoot.FeatureManager.BoardWeekHandler.GetShownEventTheme()!;
        // Replaces the sprites of the event's theme, because those that it shares with the default theme would look like errors.
        foreach (var part in new object[] { theme, theme.BoardTheme!, theme.BoardTheme!.BoardCellData! })
        foreach (var member in part.GetType().GetFields().Where(member => member.FieldType == typeof(Sprite)))
            member.SetValue(part, PlaceholderForEventThemeSprites);

        // Searches only below the popup, because default sprites elsewhere in the tree would
        // otherwise count as errors.
        AssertUsesEventTheme("The invitation", Node.Root.GetComponentInChildren<BoardWeekPopup>()!.Node);
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(0.7f);
        AssertUsesEventTheme("The loading screen", game.GameRoot.LoadingScreenController.Node);
        game.RunUntil(() =>
            BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && game.AcceptsInput
        );
        game.RunUntil(() => game.EventSave.IsProgressPopupShown);
        AssertUsesEventTheme("The progress popup");
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("2,3");
        game.RunFor(1);
        AssertUsesEventTheme("The board");
        // The popup offers energy only to a player without any.
        game.EventSave.SpecialEnergy = 0;
        // Each round closes its popup again so that the next button can be tapped. The name is
        // checked first because the theme check would also pass if no popup had opened.
        foreach (
            var (button, popup) in new[]
            {
                ("InfoButton", nameof(ItemTreePopup)),
                ("InventoryButton", nameof(InventoryPopup)),
                ("EnergyPanel", nameof(EnergyPopup)),
            }
        )
        {
            game.Tap(button);
            game.RunFor(1.5f);
            Assert.Equal(popup, game.PopupName);
            AssertUsesEventTheme(popup);
            game.PressKey(Key.Escape);
            game.RunFor(1.5f);
        }
        // No tap opens this popup: it is expected to appear once the energy popup has been closed.
        Assert.Equal(nameof(BoardWeekOfferPopup), game.PopupName);
        AssertUsesEventTheme(nameof(BoardWeekOfferPopup));

        game.PressKey(Key.Escape);
        game.RunFor(1);
        PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: false);
        game.RunFor(1.5f);
        Assert.Equal(nameof(PackageOfferPopup), game.PopupName);
        AssertUsesEventTheme(nameof(PackageOfferPopup));
        var offer = PopupManager.FindActivePopup<PackageOfferPopup>()!;
        Assert.Equal(Localizer.GetText("key_inventorybundle_event_description"), offer.DescriptionText.Text);
        Assert.StartsWith("BoardEvent", offer.GetNameForAnalytics());
        Assert.DoesNotContain("bag", GetVisibleSprites(Node.Root).Select(sprite => sprite.Name));

        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        // Back on the home screen the expectation is reversed. The placeholder has no name, so the
        // sprites themselves are compared.
        Assert.DoesNotContain(PlaceholderForEventThemeSprites, GetVisibleSprites(TopBarController.CurrentTopBar!.Node));
    }

    /// <summary>The doll's house reuses the jelly views of the event's board.</summary>
    [Fact]
    public void JellyInTheDollsHouseLooksAsUsualAfterAVisitToTheEventsBoard()
    {
        using var game = new BoardWeekTestGame(others: "MiniBoardProgression");
        StartWithoutJellyOnMainBoard();
        game.OpenEventBoard();
        // Makes sure that the event's board really created jelly views with its own sprite, as
        // otherwise there would be nothing to reuse later.
        Assert.Equal(["events/garden/dew"], GetJellySprites(game.Board.Node));
        RemoveJellyFromEventBoard();
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        OpenDollsHouse();
        Assert.Equal(["jelly"], GetJellySprites(PopupManager.FindActivePopup<MiniBoardProgressionMainPopup>()!.Node));

        // The main board would take the event's jelly views first.
        void StartWithoutJellyOnMainBoard()
        {
            BoardCheats.ClearBoard();
            game.Restart();
            game.GoHome();
        }

        void RemoveJellyFromEventBoard() => BoardCheats.ClearBoard();

        void OpenDollsHouse()
        {
            RecurringEventCheats.SetEventTime(FeatureIDs.MiniBoardProgression, EventPhase.Start);
            CurrentGame.Features!.GetHandler<MiniBoardProgressionHandler>()!.Invitation.Accept();
            // The condition is never true, so no particular popup ends the closing early and none
            // is left over the home icon.
            game.ClosePopupsUntil(() => false);
            game.Tap("RecurringEventHomeIcon/Button");
            game.RunUntil(() => PopupManager.FindActivePopup<MiniBoardProgressionMainPopup>() != null);
        }

        // Distinct reduces many jellies to one name per look, so a single expected name means that
        // they all look the same.
        static IEnumerable<string> GetJellySprites(Node board) =>
            board.GetComponentsInChildren<ItemJellyView>().Select(jelly => jelly.Picture.Sprite!.Name).Distinct();
    }

    [Fact]
    public void TheEnergyPopupHasTheDefaultThemeIfTheEventUsesThePlayersNormalEnergy()
    {
        using var game = new BoardWeekTestGame();
        // Set before the board opens, so that the board and the popup both start with the player's
        // normal energy.
        game.EventSave.UseDefaultEnergy = true;
        game.OpenEventBoard();
        game.Tap("EnergyPanel");
        game.RunFor(1);
        const string FrameOfDefaultTheme = "popup-frame";
        Assert.Contains(
            FrameOfDefaultTheme,
            GetVisibleSprites(Node.Root.GetComponentInChildren<EnergyPopup>()!.Node).Select(sprite => sprite.Name)
        );
    }

    /// <summary>
    /// With false the board requests "events/10100/tune", with true it keeps "Gameplay". The home
    /// screen is checked before and after, which shows that the music changes and returns.
    /// </summary>
    [Theory]
    [InlineData(false, EventMusicName)]
    [InlineData(true, MainBoardMusicName)]
    public void TheMusicChangesOnTheEventsBoardUnlessTheConfigPreventsIt(bool preventsEventMusic, string musicOnEventBoard)
    {
        using var game = new BoardWeekTestGame();
        var music = Node.Root.GetComponentInChildren<SoundController>()!.MusicPlayer;
        game.GameRoot.FeatureManager.BoardWeekHandler.ShownOrRunningWeekConfig!.PreventCustomSound = preventsEventMusic;
        Assert.Equal(HomeScreenMusicName, music.RequestedMusic?.Clip);
        game.OpenEventBoard();
        Assert.Equal(musicOnEventBoard, music.RequestedMusic?.Clip);
        game.GoHome();
        Assert.Equal(HomeScreenMusicName, music.RequestedMusic?.Clip);
    }

    /// <summary>
    /// Unmuting has to request the current screen's clip again, whichever of the two the config
    /// selects.
    /// </summary>
    [Theory]
    [InlineData(false, EventMusicName)]
    [InlineData(true, MainBoardMusicName)]
    public void TurningTheMusicOffAndOnDoesNotChangeTheMusicOfAnyScreen(bool preventsEventMusic, string musicOnEventBoard)
    {
        using var game = new BoardWeekTestGame();
        var music = Node.Root.GetComponentInChildren<SoundController>()!.MusicPlayer;
        game.GameRoot.FeatureManager.BoardWeekHandler.ShownOrRunningWeekConfig!.PreventCustomSound = preventsEventMusic;
        game.OpenEventBoard();
        SetMusicMuted(true);
        SetMusicMuted(false);
        Assert.Equal(musicOnEventBoard, music.RequestedMusic?.Clip);
        game.GoHome();
        Assert.Equal(HomeScreenMusicName, music.RequestedMusic?.Clip);

        // Updates the saved setting before telling the controller, so that both agree when the
        // music restarts.
        void SetMusicMuted(bool isMuted)
        {
            game.GameRoot.PlayerSave.Settings.IsMusicMuted = isMuted;
            game.GameRoot.SoundController.SetMusicMuted(isMuted);
        }
    }

    /// <summary>
    /// These must be constants because attributes such as InlineData accept no other kind of field.
    /// </summary>
    private const string HomeScreenMusicName = "Meta",
        MainBoardMusicName = "Gameplay",
        EventMusicName = "events/10100/tune";

    /// <summary>By default, the event's name replaces the boosters.</summary>
    [Fact]
    public void AnEventsBoardCanHaveBoostersInsteadOfTheInventory()
    {
        using var game = new BoardWeekTestGame();
        // Edits the loaded board data in place, which works only before the board is opened from
        // it.
        var board = game.GameRoot.FeatureManager.BoardWeekHandler.LoadBoardData(BoardWeekTestGame.DefaultBoardWeekId)!;
        (board.ShowBoosters, board.ShowInventory) = (true, false);
        game.OpenEventBoard();

        var screen = Node.Root.GetComponentInChildren<BoardWeekScreenService>()!;
        Assert.True(screen.Node.GetComponentInChildren<BoosterTray>()!.Node.Active, "There are no boosters");
        Assert.Null(HeadlessEngine.FindVisibleNode("InventoryButton"));
        Assert.False(screen.EventNameRibbon.Active, "The name of the event covers the boosters");
    }

    private static void AssertUsesEventTheme(string screenName, Node? part = null)
    {
        // Intersect lists each offending name once, however many pictures show it. The nameless
        // placeholder can never match.
        var defaultSprites = GetVisibleSprites(part ?? Node.Root).Select(sprite => sprite.Name).Intersect(DefaultThemeSpriteNames).ToList();
        Assert.True(defaultSprites.Count == 0, $"{screenName} still shows {string.Join(", ", defaultSprites)}");
    }

    /// <summary>
    /// Skips inactive pictures, those whose own alpha is zero and those without a sprite, so hidden
    /// leftovers of the default theme do not count.
    /// </summary>
    private static List<Sprite> GetVisibleSprites(Node part) =>
        [
            .. part.GetComponentsInChildren<Picture>(activeOnly: true)
                .Where(picture => picture.Alpha > 0)
                .Select(picture => picture.Sprite)
                .OfType<Sprite>(),
        ];
}
