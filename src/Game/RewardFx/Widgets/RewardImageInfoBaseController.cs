namespace RibbonRoom;

/// <summary>The contents of a reward widget's bubble.</summary>
public abstract class RewardImageInfoBaseController : Component
{
    private Vector2 _scrolled;

    protected BaseRewardImageInfo RewardImageInfo { get; private set; } = null!;

    public virtual void SetCustomInfo(BaseRewardImageInfo rewardImageInfo, IRewardBubbleInfo info) => RewardImageInfo = rewardImageInfo;

    public virtual void ActivateInfo()
    {
        Node.SetActive(true);
        _scrolled = HowFarScrolled();
    }

    public virtual void DeactivateInfo() => Node.SetActive(false);

    public virtual void OnDeselect() => DeactivateInfo();

    /// <summary>What may be pressed without closing the bubble.</summary>
    public abstract List<Node> GetOnDeselectObjects();

    /// <summary>A wheel moves a list without a press: the bubble would travel off with its picture.</summary>
    protected override void LateUpdate()
    {
        if (Vector2.Distance(HowFarScrolled(), _scrolled) > 1)
            OnDeselect();
    }

    private Vector2 HowFarScrolled()
    {
        var way = Vector2.Zero;
        for (var list = Node.GetInParents<ScrollView>(); list is not null; list = list.Node.Parent?.GetInParents<ScrollView>())
            way += list.Offset;
        return way;
    }
}
