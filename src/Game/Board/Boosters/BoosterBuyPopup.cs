namespace RibbonRoom;

/// <summary>Sells one pack of a booster for gems.</summary>
public sealed class BoosterBuyPopup : BasePopup, IReturnsAfterShop
{
    public Picture BoosterImage = null!;
    public Label BoosterCountToGainText = null!,
        BoosterDescriptionText = null!,
        RequiredGemCountText = null!;

    private BoosterItemData _data = null!;
    private BoardEntity _boardEntity = null!;
    private BoardData _boardData = null!;

    public override string GetName() => "booster_buy";

    public void OpenAgainLater() => PopupManager.OpenLater<BoosterBuyPopup>(popup => popup.Initialize(_data));

    public void Initialize(BoosterItemData boosterItemData)
    {
        (_data, _boardEntity, _boardData) = (boosterItemData, CurrentGame.Player!, CurrentGame.ShownBoardData);
        (BoosterImage.Sprite, TitleText!.Text, BoosterDescriptionText.Text) = (
            _data.BoosterImage,
            _data.GetLocalizedName(),
            _data.GetLocalizedDescription()
        );
        BoosterCountToGainText.Text = $"x{_data.PackCount}";
        RequiredGemCountText.Text = $"{_data.GetRequiredPackGemCount()}";
        LiftGemCounter();
    }

    public void OnBoosterBuyClicked()
    {
        var (user, price, trigger) = (_boardEntity.User, _data.GetRequiredPackGemCount(), $"booster_{_data.ID}");
        if (!user.Boosters.Exists(booster => booster.ID == _data.ID))
            return;
        if (!Wallet.Spend(CollectableType.Gem, price, trigger))
        {
            PopupManager.SendToShopForGems(this, new(price, trigger));
            return;
        }
        user.ChangeBooster(_data.ID, _data.PackCount, _boardData.EventData is { } running ? $"board_{running.EventTag}" : "board");
        ClosePopupClick();
        new GrantedRewards(RewardEntry.Booster(_data.ID, _data.PackCount)).Fly();
    }
}
