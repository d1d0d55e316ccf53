using UIInfo = VevazAzovaz.RewardFx.BaseRewardImage.UIInfo;

namespace VevazAzovaz.RecurringEvents;

// What the open popup has brought so far. It is paid already; the popup shows it all together as it closes.
public sealed partial class HatTrickHandler
{
    private readonly List<Prize> _inventoryRewardDataList = [];
    private readonly List<UIInfo> _inventoryUiInfoDataList = [];

    /// <summary>One picture for each kind of prize, with its sum. Sticks have a counter of their own.</summary>
    public IReadOnlyList<UIInfo> GetInventoryRewardImageInfos() => _inventoryUiInfoDataList;

    /// <param name="goesHome">When the last prize has landed, or at once if there is none: the next round or the farewell waits there.</param>
    public void ShowRewardsArea(bool goesHome)
    {
        var won = _inventoryRewardDataList.ToList();
        _inventoryRewardDataList.Clear();
        _inventoryUiInfoDataList.Clear();
        var isCycleCompleted = IsCycleCompleted;
        IsCycleCompleted = false;
        if (won.Count == 0)
            Continue();
        else
            new Payment(won).Show(
                new() { Ribbon = HeaderAnimationType.Purple, Title = $"{GetRecurringEventTableName()}/key_rewards_screen" },
                landed: Continue
            );

        void Continue()
        {
            if (isCycleCompleted)
                ArrangePopups(isAsked: true);
            if (goesHome)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen(true);
            else
                PopupManager.InvokePopups();
        }
    }

    private void AddToInventory(Payment payment, UIInfo[] images)
    {
        _inventoryRewardDataList.AddRange(payment.Prizes);
        foreach (var image in images.Where(image => image.Reward?.RewardType != GameRewardType.RecurringEventCurrency))
        {
            var known = _inventoryUiInfoDataList.FindIndex(other => other.SpriteAsset == image.SpriteAsset);
            var sum = RewardDataExtension.GetAmount(image.Reward) + (known < 0 ? 0 : _inventoryUiInfoDataList[known].Amount);
            var entry = image with { Amount = sum, DisableInfoButton = true };
            if (known < 0)
                _inventoryUiInfoDataList.Add(entry);
            else
                _inventoryUiInfoDataList[known] = entry;
        }
    }
}
