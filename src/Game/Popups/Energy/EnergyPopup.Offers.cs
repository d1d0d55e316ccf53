namespace RibbonRoom;

public partial class EnergyPopup
{
    /// <summary>Opens another offer if the player has closed the popup and still has no energy.</summary>
    public override void OnCloseClicked()
    {
        Close();
        if (!_isFreeRefillTutorial && IAPController.CanTakePayments)
            OpenOfferAfterClosing();
    }

    private void OpenOfferAfterClosing()
    {
        if (_boardWeekEntity != null)
        {
            var reason = $"{CurrentGame.ShownBoardData.EventData?.EventTag}_{AnalyticsEvents.AnalyticsReasonPrefix.Energy.Text}";
            BoardWeekOfferPopup.TryOpen(isOpenedByPlayer: false, reason);
            return;
        }
        if (CurrentEnergy != 0)
            return;
        var offers = IAPController.Instance!.ShopOfferManager;
        if (TryOpenStarterPack(offers))
            return;
        var hasOfferedEnergyPack = EnergyPack.Node.Active;
        if (offers.CanOfferOutOfEnergyPack() && !hasOfferedEnergyPack)
            PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize(), isAutomatic: true);
    }

    private bool TryOpenStarterPack(ShopOfferManager offers)
    {
        if (!offers.IsStarterPackActive() || _isReopenedAfterShop)
            return false;
        bool isFirstTime = PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(StarterPackPopup));
        if (isFirstTime)
            PopupManager.Open<StarterPackPopup>(popup => popup.Initialize(), isAutomatic: true);
        return isFirstTime;
    }

    /// <summary>
    /// Shows the energy pack, unless the board belongs to an event with an offer of its own. The event's offer opens after this popup, and
    /// one offer is enough.
    /// </summary>
    private void ShowEnergyPack()
    {
        var store = IAPController.Instance!;
        if (_isFreeRefillTutorial || HasEventEnded || !IAPController.CanTakePayments || !store.ShopOfferManager.CanOfferOutOfEnergyPack())
            return;
        var hasEventOffer = _boardWeekEntity != null && CurrentGame.Features!.BoardWeekHandler.FindAvailableEventOffer() != null;
        if (hasEventOffer)
            return;
        if (store.IAPPackagesConfig.GetOutOfEnergyPackage() is not { } package)
            return;
        EnergyPack.Node.SetActive(true);
        if (UsesEventEnergy)
            EnergyPack.BoardReceivingContents = _boardData;
        EnergyPack.Initialize(package);
        ExtendFrameForOffer(EnergyPack.Node);
    }

    /// <summary>
    /// Shows offers of other features below the refills. If the board's event has its own energy, no offers are shown, because they only
    /// contain normal energy.
    /// </summary>
    private void ShowOffersOfOtherFeatures()
    {
        if (_isFreeRefillTutorial || UsesEventEnergy)
            return;
        foreach (var feature in CurrentGame.Features!.GetHandlers<IFeatureWithEnergyPopupBanner>())
        {
            var viewName = feature.GetEnergyPopupBannerViewName();
            if (viewName == null)
                continue;
            var offer = ViewFactory.Create(viewName, Frame);
            offer.AnchorMin = EnergyPack.Node.AnchorMin;
            offer.AnchorMax = EnergyPack.Node.AnchorMax;
            offer.Pivot = EnergyPack.Node.Pivot;
            offer.AnchoredPosition = EnergyPack.Node.AnchoredPosition - new Vector2(0, _shownOffersHeight);
            ExtendFrameForOffer(offer);
        }
    }

    private void ExtendFrameForOffer(Node offer)
    {
        // Moves the popup up by half of the added height, so that it stays centered.
        float addedHeight = offer.Size.Y + OfferSpacing;
        _shownOffersHeight += addedHeight;
        Frame.Size += new Vector2(0, addedHeight);
        Frame.AnchoredPosition -= new Vector2(0, addedHeight * (1 - Frame.Pivot.Y));
        foreach (var part in Panel.Children)
            part.AnchoredPosition += new Vector2(0, addedHeight / 2);
    }
}
