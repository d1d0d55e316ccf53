namespace RibbonRoom;

/// <summary>Thanks the player and shows what was bought; when it closes, the goods fly to their places.</summary>
public sealed class PurchaseCompletePopup : BasePopup
{
    public PackageView Package = null!;
    public Label Note = null!;

    /// <summary>Names what has no tile of its own.</summary>
    public Label Goods = null!;

    private PackageContents _paid = null!;

    public override Action BackAction => ContinueClicked;

    public override bool GrantsUnlimitedEnergy => _paid is { UnlimitedEnergyLevel: > 0 };

    public override string GetName() => "purchase_success";

    public void Initialize(ShopBasePackage package, PackageContents paid, PendingPurchase slip)
    {
        (_paid, Detail) = (paid, slip.ProductID);
        Node.Add<BubblePause>();
        Package.Show(package, paid.Later is { } later ? paid.With(later) : paid);
        Goods.Text = Package.Rewards!.Children.Any() ? "" : package.Title;
        if (paid.Later != null)
            Note.Text = Localizer.Text("key_purchase_later");
        if (IsTutorialActive())
            SortingLayerManager.SetObjectSortingData(Node, SortingLayer.Default, 0);
        EventBus<CanvasEvent.OpenedPurchaseSuccessPopup>.Raise(new());
    }

    public void ContinueClicked()
    {
        Close();
        PopupManager.Service.SetActiveAllPopups(false);
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
        new GrantedRewards(_paid.WhatFlies()).Fly();
    }
}
