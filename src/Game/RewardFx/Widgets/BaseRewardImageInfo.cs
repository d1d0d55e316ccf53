namespace VevazAzovaz.RewardFx;

/// <summary>The anchor of a reward widget's bubble. The bubble is made at the first tap and closes at a press anywhere else.</summary>
public sealed class BaseRewardImageInfo : Component, IDeselectHandler
{
    private BaseRewardImage _rewardImage = null!;
    private ICustomRewardInfo? _customRewardInfo;
    private RewardImageInfoBaseController? _infoBaseController;

    public Node Rect => Node;

    public Node GetParentRect => _rewardImage.Node;

    public void Initialize(BaseRewardImage rewardImage, ICustomRewardInfo? customRewardInfo)
    {
        (_rewardImage, _customRewardInfo) = (rewardImage, customRewardInfo);

        // The bubble of the reward before would list the wrong things.
        _infoBaseController?.Node.Destroy();
        _infoBaseController = null;
    }

    public void OnClicked()
    {
        if (_infoBaseController is null && _customRewardInfo is IRewardBubbleInfo bubble)
        {
            _infoBaseController = Views.Create<RewardImageInfoBaseController>(bubble.View, Node);
            _infoBaseController.SetCustomInfo(this, _customRewardInfo);
            SortingLayerManager.SetObjectSortingData(Node, SortingLayer.Default, 0);
        }

        Pointer.Select(Node);
        _infoBaseController?.ActivateInfo();
    }

    public void OnDeselect(Node? pressed)
    {
        if (_infoBaseController is not { Node.Active: true } bubble)
            return;
        bool keeps = pressed is not null && (pressed.IsWithin(_rewardImage.Node) || bubble.GetOnDeselectObjects().Contains(pressed));
        if (keeps)
            Pointer.Select(Node);
        else
            bubble.OnDeselect();
    }
}
