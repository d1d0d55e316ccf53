using System.Reflection;
using System.Xml.Linq;

namespace Tests.BoardWeeksTests;

public class DressTests
{
    /// <summary>Without a name, it is told from every picture that ships.</summary>
    private static readonly Sprite Plain = Sprite.FromPng(Sprite.Get("well").ToPng())!;

    /// <summary>The pictures that views name a member of the skin for.</summary>
    private static readonly HashSet<string> Usual =
    [
        .. Assets
            .List("views", "*.xml")
            .SelectMany(file => XDocument.Parse(Assets.Text(file)).Descendants())
            .Where(element => ((string?)element.Attribute("class"))?.Split(' ').Contains(nameof(EventThemeApplier)) == true)
            .Select(element => (string?)element.Attribute("sprite"))
            .OfType<string>(),
    ];

    [Fact]
    public void In_a_dress_of_plain_colours_no_surface_of_the_main_board_is_left()
    {
        using var game = new EventPlay(developer: true);
        var look = game.Master.MasterFeatureHandler.BoardWeekHandler.GetShownEventData()!;
        foreach (var part in new object[] { look, look.BoardSkin!, look.BoardSkin!.BoardCellData! })
        foreach (var member in part.GetType().GetFields().Where(member => member.FieldType == typeof(Sprite)))
            member.SetValue(part, Plain);

        Expect("the invitation", Node.Root.GetInChildren<BoardWeekPopup>()!.Node);
        game.Tap("BoardWeekPopup/PlayButton");
        game.Step(0.7f);
        Expect("the curtain", game.Master.LoadingScreenController.Node);
        game.StepUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true } && game.TakesInput);
        game.StepUntil(() => game.Record.IsProgressPopupShown);
        Expect("the ladder");
        game.PressKey(Key.Escape);
        game.Step(1);
        game.Tap("2,3");
        game.Step(1);
        Expect("the board");
        // Only who has none left is offered more.
        game.Record.SpecialEnergy = 0;
        foreach (
            var (button, popup) in new[]
            {
                ("InfoButton", nameof(ItemTreePopup)),
                ("InventoryButton", nameof(InventoryPopup)),
                ("EnergyPanelBackground", nameof(EnergyPopup)),
            }
        )
        {
            game.Tap(button);
            game.Step(1.5f);
            Assert.Equal(popup, game.PopupName);
            Expect(popup);
            game.PressKey(Key.Escape);
            game.Step(1.5f);
        }
        Assert.Equal(nameof(BoardWeekOfferPopup), game.PopupName);
        Expect(nameof(BoardWeekOfferPopup));

        game.PressKey(Key.Escape);
        game.Step(1);
        SpecialOfferBundlePopup.TryOfferSlots(followsShop: false);
        game.Step(1.5f);
        Assert.Equal(nameof(SpecialOfferBundlePopup), game.PopupName);
        Expect(nameof(SpecialOfferBundlePopup));
        var offer = PopupManager.GetActivePopup<SpecialOfferBundlePopup>()!;
        Assert.Equal(Localizer.Text("key_inventorybundle_event_description"), offer.Description.Text);
        Assert.StartsWith("BoardEvent", offer.GetName());
        Assert.DoesNotContain("bag", Shown(Node.Root).Select(sprite => sprite.Name));

        game.PressKey(Key.Escape);
        game.Step(1);
        game.Tap("HomeButton");
        game.StepUntil(() => game.ScreenName == "home" && game.TakesInput);
        Assert.DoesNotContain(Plain, Shown(BaseCollectableController.OnScreen!.Node));
    }

    [Fact]
    public void An_event_that_spends_the_players_energy_sells_it_in_the_usual_look()
    {
        using var game = new EventPlay();
        game.Record.UseDefaultEnergy = true;
        game.Enter();
        game.Tap("EnergyPanelBackground");
        game.Step(1);
        Assert.Contains("popup-frame", Shown(Node.Root.GetInChildren<EnergyPopup>()!.Node).Select(sprite => sprite.Name));
    }

    [Theory]
    [InlineData(false, "events/10100/tune")]
    [InlineData(true, "Gameplay")]
    public void The_tune_changes_with_the_board_and_comes_back_at_home(bool keepsUsualTune, string onTheBoard)
    {
        using var game = new EventPlay();
        var music = Node.Root.GetInChildren<SoundController>()!.GameMusic;
        game.Master.MasterFeatureHandler.BoardWeekHandler.Current!.PreventCustomSound = keepsUsualTune;
        Assert.Equal("Meta", music.Tune?.Clip);
        game.Enter();
        Assert.Equal(onTheBoard, music.Tune?.Clip);

        foreach (var off in new[] { true, false })
        {
            game.Master.BoardEntity.Settings.IsMusicMuted = off;
            game.Master.SoundController.SwitchMusic(off);
        }
        Assert.Equal(onTheBoard, music.Tune?.Clip);
        game.GoHome();
        Assert.Equal("Meta", music.Tune?.Clip);
    }

    /// <summary>The shipped one has a bag and no tools, and its name in their place.</summary>
    [Fact]
    public void An_event_may_have_tools_and_no_bag()
    {
        using var game = new EventPlay();
        var board = game.Master.MasterFeatureHandler.BoardWeekHandler.LoadBoardData(EventPlay.Index)!;
        (board.ShowBoosters, board.ShowInventory) = (true, false);
        game.Enter();

        var shown = Node.Root.GetInChildren<BoardWeekScreenService>()!;
        Assert.Equal(
            (true, false, false),
            (
                shown.Node.GetInChildren<BoosterListController>()!.Node.Active,
                HeadlessEngine.Visible("InventoryButton") != null,
                shown.NameRibbon.Active
            )
        );
    }

    private static void Expect(string place, Node? part = null) =>
        Assert.True(
            !Shown(part ?? Node.Root).Select(sprite => sprite.Name).Intersect(Usual).Any(),
            $"{place} still shows {string.Join(", ", Shown(part ?? Node.Root).Select(sprite => sprite.Name).Intersect(Usual))}"
        );

    private static List<Sprite> Shown(Node part) =>
        [
            .. part.GetAllInChildren<Picture>(activeOnly: true)
                .Where(picture => picture.Alpha > 0)
                .Select(picture => picture.Sprite)
                .OfType<Sprite>(),
        ];
}
