/*
 * Shows what a paid package granted and, once the player continues, sends those rewards flying to
 * the counters. Initialize has to run before the player can continue, because it stores the
 * contents that OnContinueClicked reads. The popup only displays contents that it is handed and
 * adds nothing to the player's record itself.
 */
namespace RibbonRoom;

/// <summary>Thanks the player for a purchase and shows what was bought.</summary>
public sealed class PurchaseCompletePopup : BasePopup
{
    public ShopPackageView PackageView = null!;
    public Label PostponedItemsText = null!;

    /// <summary>Shown only if there are no reward tiles to show.</summary>
    public Label PackageTitleText = null!;

    private PackageContents _grantedContents = null!;

    public override Action EscapeOrOutsideClickAction => OnContinueClicked;

    /// <summary>
    /// The pattern is false while the contents are still null, so this can be read before
    /// Initialize.
    /// </summary>
    public override bool CanContainUnlimitedEnergyReward => _grantedContents is { UnlimitedEnergyLevel: > 0 };

    public override string GetNameForAnalytics() => "purchase_success";

    public void Initialize(ShopPackage package, PackageContents grantedContents, PendingPurchase pendingPurchase)
    {
        _grantedContents = grantedContents;
        PopupDetailForAnalytics = pendingPurchase.ProductID;
        Node.AddComponent<BubbleCountdownPause>();
        ShowPurchasedContents(package, grantedContents);
        if (Tutorials.IsTutorialActive)
            SortingLayerManager.SetLayerAndOrder(Node, SortingLayer.Default, 0);
        EventBus<ScreenEvents.PurchaseSuccessPopupOpened>.Raise(new());
    }

    private void ShowPurchasedContents(ShopPackage package, PackageContents grantedContents)
    {
        // Postponed contents are merged only into what the view shows; OnContinueClicked starts
        // from the contents without this merge.
        var postponedContents = grantedContents.ContentsForNextEventRun;
        PackageView.ShowPackage(package, postponedContents is null ? grantedContents : grantedContents.CombineWith(postponedContents));
        // The tiles are counted after ShowPackage, which has to fill the parent first. With one
        // tile or more, the title is set to empty.
        bool areRewardsShown = PackageView.RewardsParent!.Children.Any();
        PackageTitleText.Text = areRewardsShown ? "" : package.Title;
        if (postponedContents != null)
            PostponedItemsText.Text = Localizer.GetText("key_purchase_later");
    }

    public void OnContinueClicked()
    {
        Close();
        PopupManager.PopupStack.SetAllPopupsVisible(false);
        CurrentGame.TaskStrip?.ScrollToEntry();
        new GrantedRewards(_grantedContents.GetRewardsThatCanFly()).FlyToCounters();
    }
}
