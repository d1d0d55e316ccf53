namespace RibbonRoom;

public abstract class RewardTooltipBase : Component
{
    private Vector2 _scrollOffsetWhenOpened;

    protected RewardTooltipOpener TooltipOpener { get; private set; } = null!;

    public virtual void Initialize(RewardTooltipOpener tooltipController, IRewardTooltipContent content) =>
        TooltipOpener = tooltipController;

    public virtual void Show()
    {
        Node.SetActive(true);
        _scrollOffsetWhenOpened = GetScrollOffset();
    }

    public virtual void Hide() => Node.SetActive(false);

    public virtual void OnDeselected() => Hide();

    /// <summary>Returns the nodes that can be clicked without closing the tooltip.</summary>
    public abstract List<Node> GetNodesInsideTooltip();

    /// <summary>Closes the tooltip when the list below it is scrolled, for example with the mouse wheel.</summary>
    protected override void LateUpdate()
    {
        if (Vector2.Distance(GetScrollOffset(), _scrollOffsetWhenOpened) > 1)
            OnDeselected();
    }

    private Vector2 GetScrollOffset()
    {
        var totalOffset = Vector2.Zero;
        var scrollView = Node.GetComponentInParents<ScrollView>();
        while (scrollView is not null)
        {
            totalOffset += scrollView.ScrollOffset;
            scrollView = scrollView.Node.Parent?.GetComponentInParents<ScrollView>();
        }
        return totalOffset;
    }
}

/// <summary>Details of a reward that open in a tooltip when the player clicks it.</summary>
public interface IRewardTooltipContent
{
    string ViewName => "RewardContentsTooltip";
}

/// <summary>The contents of a chest or another reward that consists of several rewards.</summary>
public sealed record RewardListTooltipContent(IReadOnlyList<RewardEntry> Rewards) : IRewardTooltipContent;
