namespace VevazAzovaz.RewardFx;

// While a feature is away its items are shown as their stand-ins, and every widget follows the swap.
public partial class BaseRewardImage
    : IEventReceiver<ItemRewardConvertEvent.UpdateRewardImages>,
        IEventReceiver<ItemRewardConvertEvent.ResetRewardImages>
{
    private Tween? _imageConvertSequence;

    public void OnEvent(ItemRewardConvertEvent.UpdateRewardImages e)
    {
        if (UiInfo.Reward is not GameItemReward reward)
            return;
        var item = StringUtils.ParseSetIDAndLevelItemInfo(reward.SetIDLevel);
        if (ItemRewardConvertHandler.TryGetBackupItem(e.ItemRewardConvertType, e.ConvertConfigs, item.SetID, item.Level, out var backup))
            reward.SetIDLevel = $"{backup.SetID}_{backup.Level}";
        Rebuild(reward);
        SetUpInfo();

        if (_imageConvertSequence is { IsRunning: true })
            return;
        var size = Node.Scale;
        Node.SetScale(0);
        _imageConvertSequence = Node.ScaleTo(size, 0.2f);
    }

    public void OnEvent(ItemRewardConvertEvent.ResetRewardImages e)
    {
        if (UiInfo.Reward is GameItemReward reward)
            Rebuild(reward);
    }

    private void Rebuild(GameItemReward reward)
    {
        UiInfo = RewardDataExtension.GetRewardImageInfoForSingle(reward, UiInfo, null);
        RewardImage.Sprite = UiInfo.SpriteAsset;
    }
}
