namespace RibbonRoom;

/// <summary>
/// Opens the tooltip of a reward. The tooltip is created at the first click and closes when the player clicks anywhere else.
/// </summary>
public sealed class RewardTooltipOpener : Component, IDeselectHandler
{
    private RewardView _rewardView = null!;
    private RewardContentsTooltip? _tooltip;

    public IRewardTooltipContent? TooltipContent { get; private set; }

    public bool PrefersSpaceBelow { get; set; }

    public Node RewardNode => _rewardView.Node;

    public void Initialize(RewardView rewardView, IRewardTooltipContent? tooltipContent)
    {
        (_rewardView, TooltipContent) = (rewardView, tooltipContent);

        // Removes the old tooltip, because it shows the contents of the previous reward.
        _tooltip?.Node.Destroy();
        _tooltip = null;
    }

    public void OnClicked()
    {
        if (_tooltip is null && TooltipContent is { } content)
        {
            _tooltip = ViewFactory.Create<RewardContentsTooltip>(content.ViewName, Node);
            _tooltip.Initialize(this, content);
            SortingLayerManager.SetLayerAndOrder(Node, SortingLayer.Default, 0);
        }

        Pointer.SelectNode(Node);
        _tooltip?.Show();
    }

    public void OnDeselect(Node? pressedNode)
    {
        if (_tooltip is not { Node.Active: true })
            return;
        bool isOnReward = pressedNode?.IsSelfOrDescendantOf(_rewardView.Node) == true;
        bool isInsideTooltip = pressedNode is not null && _tooltip.NodesInsideTooltip.Contains(pressedNode);
        if (isOnReward || isInsideTooltip)
            Pointer.SelectNode(Node);
        else
            _tooltip.Hide();
    }
}
