/*
 * Shows one booster's pack and price, and trades gems for the pack on a click. Initialize must run
 * first, because it stores the booster, the save and the board data that the click relies on. The
 * click works out the price again, then either leads to the shop or changes the save, closes the
 * popup and sends the reward flying. Reopening after the shop runs Initialize again with the same
 * booster.
 */
namespace RibbonRoom;

/// <summary>Sells a pack of boosters of one kind for gems.</summary>
public sealed class BoosterBuyPopup : BasePopup, IReopensAfterShop
{
    public Picture BoosterImage = null!;
    public Label BoosterCountInPackText = null!,
        BoosterDescriptionText = null!,
        GemPriceText = null!;

    private BoosterData _booster = null!;
    private PlayerSave _playerSave = null!;
    private BoardData _boardData = null!;

    public override string GetNameForAnalytics() => "booster_buy";

    public void ScheduleReopeningAfterShop() => PopupManager.OpenWhenIdle<BoosterBuyPopup>(popup => popup.Initialize(_booster));

    public void Initialize(BoosterData boosterData)
    {
        _booster = boosterData;
        _playerSave = CurrentGame.Player!;
        _boardData = CurrentGame.ShownBoardData;
        BoosterImage.Sprite = _booster.BoosterImage;
        TitleText!.Text = _booster.GetLocalizedName();
        BoosterDescriptionText.Text = _booster.GetLocalizedDescription();
        BoosterCountInPackText.Text = $"x{_booster.PackCount}";
        GemPriceText.Text = NumberFormatter.Format(_booster.GetGemPriceOfBoosterPack());
        ShowGemCounterAboveBackground();
    }

    public void OnBoosterBuyClicked()
    {
        var user = _playerSave.User;
        var price = _booster.GetGemPriceOfBoosterPack();
        // Without a saved entry for this booster there is nothing to add the pack to, so the click
        // ends before gems are checked or spent.
        if (!user.Boosters.Exists(booster => booster.ID == _booster.ID))
            return;
        if (!_playerSave.Wallet.CanAfford(CollectableType.Gem, price))
        {
            PopupManager.ClosePopupAndOpenShop(this, price);
            return;
        }
        var reportedBoard = _boardData.EventData is { } runningEvent ? $"board_{runningEvent.EventTag}" : "board";
        // Payment and pack are changed in one callback, so that they count as a single change to
        // the save. The check above has already made sure that the gems suffice.
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            _playerSave.Wallet.TrySpend(CollectableType.Gem, price, $"booster_{_booster.ID}");
            user.ChangeBoosterCount(_booster.ID, _booster.PackCount, reportedBoard);
        });
        OnCloseClicked();
        new GrantedRewards(RewardEntry.CreateForBooster(_booster.ID, _booster.PackCount)).FlyToCounters();
    }
}
