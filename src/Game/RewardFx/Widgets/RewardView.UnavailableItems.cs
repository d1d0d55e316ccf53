namespace RibbonRoom;

// Updates the shown item when a feature starts or ends, because its items are replaced by placeholders while it is not active.
public partial class RewardView
    : IEventReceiver<ItemRewardConversionEvents.UpdateRewardImages>,
        IEventReceiver<ItemRewardConversionEvents.UpdateRewardImagesAfterItemChainChange>
{
    private Tween? _newItemScaleUpTween;

    public void OnEvent(ItemRewardConversionEvents.UpdateRewardImages e)
    {
        if (Reward is not { } prize || prize.ReplaceUnavailableItemOrEnergy() == prize)
            return;
        ShowReward(prize.ReplaceUnavailableItemOrEnergy(), _opensTooltipOnClick);
        if (_newItemScaleUpTween is { IsRunning: true })
            return;
        var size = Node.Scale;
        Node.SetScale(0);
        _newItemScaleUpTween = Node.ScaleTo(size, 0.2f);
    }

    public void OnEvent(ItemRewardConversionEvents.UpdateRewardImagesAfterItemChainChange e)
    {
        if (Reward?.Kind == RewardKind.Item)
            RewardImage.Sprite = Reward.Sprite;
    }
}
