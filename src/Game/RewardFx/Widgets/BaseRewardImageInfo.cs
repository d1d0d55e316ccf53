namespace RibbonRoom;

/// <summary>The anchor of a reward widget's bubble. The bubble is made at the first tap and closes at a press anywhere else.</summary>
public sealed class BaseRewardImageInfo : Component, IDeselectHandler
{
    private BaseRewardImage _rewardImage = null!;
    private RewardImageInfoBaseController? _infoBaseController;

    public IRewardBubbleInfo? Bubble { get; private set; }

    /// <summary>The side of the picture on which it opens if there is room on both.</summary>
    public bool OpensBelow { get; set; }

    public Node GetParentRect => _rewardImage.Node;

    public void Initialize(BaseRewardImage rewardImage, IRewardBubbleInfo? bubble)
    {
        (_rewardImage, Bubble) = (rewardImage, bubble);

        // The bubble of the reward before would list the wrong things.
        _infoBaseController?.Node.Destroy();
        _infoBaseController = null;
    }

    public void OnClicked()
    {
        if (_infoBaseController is null && Bubble is { } bubble)
        {
            _infoBaseController = Views.Create<RewardImageInfoBaseController>(bubble.View, Node);
            _infoBaseController.SetCustomInfo(this, bubble);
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
