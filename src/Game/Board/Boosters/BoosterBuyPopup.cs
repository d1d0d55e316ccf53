namespace RibbonRoom;

/// <summary>Sells one pack of a booster for gems.</summary>
public sealed class BoosterBuyPopup : BasePopup, IReopensAfterShop
{
    public Picture BoosterImage = null!;
    public Label PackCountText = null!,
        BoosterDescriptionText = null!,
        GemPriceText = null!;

    private BoosterItemData _data = null!;
    private BoardEntity _boardEntity = null!;
    private BoardData _boardData = null!;

    public override string GetReportedName() => "booster_buy";

    public void ReopenAfterShop() => PopupManager.OpenWhenIdle<BoosterBuyPopup>(popup => popup.Initialize(_data));

    public void Initialize(BoosterItemData boosterItemData)
    {
        _data = boosterItemData;
        _boardEntity = CurrentGame.Player!;
        _boardData = CurrentGame.ShownBoardData;
        BoosterImage.Sprite = _data.BoosterImage;
        TitleText!.Text = _data.GetLocalizedName();
        BoosterDescriptionText.Text = _data.GetLocalizedDescription();
        PackCountText.Text = $"x{_data.PackCount}";
        GemPriceText.Text = $"{_data.GetPackGemPrice()}";
        ShowGemCounterAboveDim();
    }

    public void OnBoosterBuyClicked()
    {
        var user = _boardEntity.User;
        var price = _data.GetPackGemPrice();
        var trigger = $"booster_{_data.ID}";
        if (!user.Boosters.Exists(booster => booster.ID == _data.ID))
            return;
        if (!Wallet.TrySpend(CollectableType.Gem, price, trigger))
        {
            PopupManager.CloseAndOpenShopForGems(this, new(price, trigger));
            return;
        }
        var reportedBoard = _boardData.EventData is { } runningEvent ? $"board_{runningEvent.EventTag}" : "board";
        user.ChangeBoosterCount(_data.ID, _data.PackCount, reportedBoard);
        OnCloseClicked();
        new GrantedRewards(RewardEntry.CreateBooster(_data.ID, _data.PackCount)).FlyToCounters();
    }
}
