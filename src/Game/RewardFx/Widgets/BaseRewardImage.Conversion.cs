namespace RibbonRoom;

// While a feature is away its items are shown as their stand-ins, and every widget follows the swap.
public partial class BaseRewardImage
    : IEventReceiver<ItemRewardConvertEvent.UpdateRewardImages>,
        IEventReceiver<ItemRewardConvertEvent.ResetRewardImages>
{
    private Tween? _imageConvertSequence;

    public void OnEvent(ItemRewardConvertEvent.UpdateRewardImages e)
    {
        if (Prize is not { } prize || prize.On() == prize)
            return;
        Show(prize.On(), _tellsMore);
        if (_imageConvertSequence is { IsRunning: true })
            return;
        var size = Node.Scale;
        Node.SetScale(0);
        _imageConvertSequence = Node.ScaleTo(size, 0.2f);
    }

    public void OnEvent(ItemRewardConvertEvent.ResetRewardImages e)
    {
        if (Prize?.Kind == GameRewardType.Item)
            RewardImage.Sprite = Prize.Picture;
    }
}
