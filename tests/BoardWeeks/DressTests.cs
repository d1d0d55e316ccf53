/*
 * Plays through a board event in a headless game and checks that its look, music and controls
 * follow the event's data. Tests change that data before entering the board, then read what the
 * node tree shows. The main test fills the skin with one nameless picture, so a usual picture
 * still visible marks a surface the skin didn't reach. Shown collects the visible sprites, and
 * Expect compares their names with those gathered from the view files.
 */
using System.Reflection;
using System.Xml.Linq;

namespace Tests.BoardWeeksTests;

public class DressTests
{
    /// <summary>Without a name, it is told from every picture that ships.</summary>
    private static readonly Sprite Plain = Sprite.CreateFromPng(Sprite.Get("well").ToPng())!;

    /// <summary>The pictures that views name a member of the skin for.</summary>
    private static readonly HashSet<string> Usual =
    [
        .. Assets
            .ListFiles("views", "*.xml")
            .SelectMany(file => XDocument.Parse(Assets.ReadText(file)).Descendants())
            .Where(element => ((string?)element.Attribute("class"))?.Split(' ').Contains(nameof(EventThemeApplier)) == true)
            .Select(element => (string?)element.Attribute("sprite"))
            .OfType<string>(),
    ];

    [Fact]
    public void In_a_dress_of_plain_colours_no_surface_of_the_main_board_is_left()
    {
        using var game = new EventPlay(developer: true);
        var look = game.Master.MasterFeatureHandler.BoardWeekHandler.GetShownEventData()!;
        // Only public fields of exactly the type Sprite are replaced; a property or a list of
        // sprites would keep its pictures.
        foreach (var part in new object[] { look, look.BoardSkin!, look.BoardSkin!.BoardCellData! })
        foreach (var member in part.GetType().GetFields().Where(member => member.FieldType == typeof(Sprite)))
            member.SetValue(part, Plain);

        Expect("the invitation", Node.Root.GetComponentInChildren<BoardWeekPopup>()!.Node);
        game.Tap("BoardWeekPopup/PlayButton");
        // The curtain has to be examined while it is up, before the wait for the board below,
        // because only visible pictures count.
        game.RunFor(0.7f);
        Expect("the curtain", game.Master.LoadingScreenController.Node);
        game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && game.AcceptsInput);
        game.RunUntil(() => game.Record.IsProgressPopupShown);
        Expect("the ladder");
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("2,3");
        game.RunFor(1);
        Expect("the board");
        // Only who has none left is offered more.
        game.Record.SpecialEnergy = 0;
        // The energy popup must come last: closing it with no energy left brings up the
        // BoardWeekOfferPopup that is expected after the loop. The name check makes sure that the
        // right popup is open before its pictures are judged.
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
            Expect(popup);
            game.PressKey(Key.Escape);
            game.RunFor(1.5f);
        }
        Assert.Equal(nameof(BoardWeekOfferPopup), game.PopupName);
        Expect(nameof(BoardWeekOfferPopup));

        game.PressKey(Key.Escape);
        game.RunFor(1);
        PackageOfferPopup.TryOpenInventorySlotOffer(isAfterShop: false);
        game.RunFor(1.5f);
        Assert.Equal(nameof(PackageOfferPopup), game.PopupName);
        Expect(nameof(PackageOfferPopup));
        var offer = PopupManager.FindActivePopup<PackageOfferPopup>()!;
        Assert.Equal(Localizer.GetText("key_inventorybundle_event_description"), offer.Description.Text);
        Assert.StartsWith("BoardEvent", offer.GetReportedName());
        // Checked by name on its own, whether or not a view lists "bag" for the skin.
        Assert.DoesNotContain("bag", Shown(Node.Root).Select(sprite => sprite.Name));

        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        // The reverse check: back at home, the top bar must have dropped the event's skin.
        Assert.DoesNotContain(Plain, Shown(TopBarController.CurrentTopBar!.Node));
    }

    [Fact]
    public void An_event_that_spends_the_players_energy_sells_it_in_the_usual_look()
    {
        using var game = new EventPlay();
        // Set before Enter, so that the board opens with it. The search is limited to the popup's
        // own node, so a frame elsewhere can't satisfy it.
        game.Record.UseDefaultEnergy = true;
        game.Enter();
        game.Tap("EnergyPanel");
        game.RunFor(1);
        Assert.Contains("popup-frame", Shown(Node.Root.GetComponentInChildren<EnergyPopup>()!.Node).Select(sprite => sprite.Name));
    }

    [Theory]
    [InlineData(false, "events/10100/tune")]
    [InlineData(true, "Gameplay")]
    public void The_tune_changes_with_the_board_and_comes_back_at_home(bool keepsUsualTune, string onTheBoard)
    {
        using var game = new EventPlay();
        var music = Node.Root.GetComponentInChildren<SoundController>()!.GameMusic;
        game.Master.MasterFeatureHandler.BoardWeekHandler.CurrentWeek!.PreventCustomSound = keepsUsualTune;
        Assert.Equal("Meta", music.RequestedMusic?.Clip);
        game.Enter();
        Assert.Equal(onTheBoard, music.RequestedMusic?.Clip);

        // Muting and unmuting must not lose the requested clip. The loop ends unmuted, with the
        // setting and the controller in step.
        foreach (var off in new[] { true, false })
        {
            game.Master.BoardEntity.Settings.IsMusicMuted = off;
            game.Master.SoundController.SetMusicMuted(off);
        }
        Assert.Equal(onTheBoard, music.RequestedMusic?.Clip);
        game.GoHome();
        Assert.Equal("Meta", music.RequestedMusic?.Clip);
    }

    /// <summary>The shipped one has a bag and no tools, and its name in their place.</summary>
    [Fact]
    public void An_event_may_have_tools_and_no_bag()
    {
        using var game = new EventPlay();
        // The flags are set on the loaded data before Enter, so the test relies on the board
        // screen using this same object.
        var board = game.Master.MasterFeatureHandler.BoardWeekHandler.LoadBoardData(EventPlay.Index)!;
        (board.ShowBoosters, board.ShowInventory) = (true, false);
        game.Enter();

        var shown = Node.Root.GetComponentInChildren<BoardWeekScreenService>()!;
        Assert.Equal(
            (true, false, false),
            (
                shown.Node.GetComponentInChildren<BoosterTray>()!.Node.Active,
                HeadlessEngine.FindVisibleNode("InventoryButton") != null,
                shown.NameRibbon.Active
            )
        );
    }

    /// <summary>
    /// Without a part, the whole tree is searched, including whatever lies behind an open popup. A
    /// failure lists the usual pictures found.
    /// </summary>
    private static void Expect(string place, Node? part = null) =>
        Assert.True(
            !Shown(part ?? Node.Root).Select(sprite => sprite.Name).Intersect(Usual).Any(),
            $"{place} still shows {string.Join(", ", Shown(part ?? Node.Root).Select(sprite => sprite.Name).Intersect(Usual))}"
        );

    /// <summary>
    /// Inactive pictures, those with Alpha 0 and those without a sprite are left out, so a usual
    /// picture may remain on a hidden node.
    /// </summary>
    private static List<Sprite> Shown(Node part) =>
        [
            .. part.GetComponentsInChildren<Picture>(activeOnly: true)
                .Where(picture => picture.Alpha > 0)
                .Select(picture => picture.Sprite)
                .OfType<Sprite>(),
        ];
}
