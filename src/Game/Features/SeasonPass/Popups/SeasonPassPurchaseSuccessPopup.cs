using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>Thanks the player for a pass, and leads her to the track, where the locks spring open.</summary>
public sealed class SeasonPassPurchaseSuccessPopup : BasePopup, ISeasonPopup
{
    public Picture TicketImage = null!;
    public Label PassText = null!;
    public Label GoldPassDescText = null!;

    /// <summary>They pop in one after the other.</summary>
    public List<Node> AnimateObjects = [];

    private Season _season = null!;
    private PassType _packageType;

    private bool IsSuper => _packageType is PassType.SuperPass or PassType.Upgrade;

    public override string GetName() =>
        $"seasonpass_purchase_success_{(IsSuper ? "superpass" : "goldpass")}_{(CurrentGame.IsBoardShown ? "board" : "meta")}";

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize(Season season, PassType packageType)
    {
        (_season, _packageType) = (season, packageType);
        PopupManager.Close<SeasonPassPopup>(isSilent: true);
        PopupManager.Close<SeasonPassUIController>(isSilent: true);
        TicketImage.Sprite = SeasonThemes.GetTicket(IsSuper);
        PassText.Text = season.Text(IsSuper ? "season_pass_super_pass" : "season_pass_gold_pass");
        GoldPassDescText.Text = season.Text("season_pass_goldpass_success");
        Celebrate().Forget();
    }

    public override void ClosePopupClick()
    {
        // The season may have ended meanwhile, and owes what the pass has opened.
        if (_season.IsOver && CurrentGame.IsHomeChosen)
            PopupManager.OpenLater<SeasonPassPopup>(() => SeasonPassHandler.Current?.SeasonPassClicked());
        Close();
        if (!_season.IsOver)
            SeasonPassUIController.Open(_season);
    }

    private async Task Celebrate()
    {
        await BringIn(AnimateObjects);
        Effects.Play("ConfettiRain", Node.WorldPosition);
    }
}
