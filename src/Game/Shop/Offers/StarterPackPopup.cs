namespace RibbonRoom;

/// <summary>The one-time pack for new players. Its first showing starts its clock.</summary>
public sealed class StarterPackPopup : OfferPopup
{
    private const int ShopLessonLevel = 3;

    protected override long? RemainingTime => IAPPackageManager.GetShopEntity()?.GetStarterPackRemainingTime();

    public override string GetName() => "starter_pack_offer";

    public void Initialize()
    {
        if (IAPController.GetIAPConfig().GetStarterPackPackage() is not { } package)
        {
            Close();
            return;
        }
        IAPPackageManager.GetShopEntity()!.SetStarterPackShown(CurrentGame.PlayerLevel);
        Show(package);
        TitleText!.Text = Localizer.Text("key_exclaimed", TitleText.Text);
    }

    public override void ClosePopupClick()
    {
        base.ClosePopupClick();
        if (PopupManager.IsAnyPopupActive() || PopupManager.WillPopupOpen() || !CurrentGame.IsHomeChosen)
            return;
        if (CurrentGame.PlayerLevel == ShopLessonLevel && Lessons.IsPending(TutorialIndex.ShopButton))
            Lessons.Start(TutorialIndex.ShopButton, BaseCollectableController.OnScreen!.GetShopButtonRectTransform());
    }
}
