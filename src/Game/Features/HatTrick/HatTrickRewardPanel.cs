namespace RibbonRoom;

/// <summary>A panel that shows the rewards for completing a level, or the grand prize.</summary>
public sealed class HatTrickRewardPanel : Component
{
    public Group FadeGroup = null!;
    public Label RibbonText = null!;
    public Label InfoText = null!;
    public Label RewardText = null!;
    public Layout RewardRow = null!;
    public Button ContinueButton = null!;

    /// <summary>The place where the bunny or the chest lands.</summary>
    public Node BunnyOrChestLandingSpot = null!;

    public string TextKeyPrefix = "";

    private List<RewardView> _rewardViews = [];
    private bool _isContinueClicked;

    /// <summary>Darkens the screen, but hides the rewards until the bunny or the chest has landed.</summary>
    public void OpenWithHiddenRewards(IReadOnlyList<RewardEntry> rewards)
    {
        var handler = Node.GetComponentInParents<RecurringEventPopupBase>()!.Handler;
        RibbonText.Text = handler.GetEventText(TextKeyPrefix + "completed");
        InfoText.Text = handler.GetEventText(TextKeyPrefix + "info");
        RewardText.Text = handler.GetEventText(TextKeyPrefix + "prize");
        RewardRow.Node.DestroyChildren();
        _rewardViews = rewards.CreateRewardViews(RewardRow.Node);
        _rewardViews.ForEach(image => image.Node.SetScale(0));
        _isContinueClicked = false;
        ContinueButton.Node.SetActive(false);
        Node.SetActive(true);
        FadeGroup.Alpha = 0;
        FadeGroup.Fade(1, 0.3f);
    }

    public async Task ShowRewardsUntilContinueClicked()
    {
        foreach (var (i, image) in _rewardViews.Index())
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(image.Node).SetDelay(i * 0.12f);
        ContinueButton.Node.SetActive(true);
        _ = AnimationPreset.GetByName("PopIn").StartAnimation(ContinueButton.Node);
        await Async.WaitUntil(() => _isContinueClicked, DestroyToken);
    }

    public void OnContinueClicked() => _isContinueClicked = true;

    /// <summary>Moves the pictures of the rewards to a new parent, without changing their place on the screen.</summary>
    public List<RewardView> MoveRewardViewsToParent(Node newParent)
    {
        foreach (var image in _rewardViews)
        {
            image.Node.KillTweens(complete: true);
            image.Node.SetParent(newParent);
        }
        return _rewardViews;
    }

    public void Close() => FadeGroup.Fade(0, 0.2f).OnComplete(() => Node.SetActive(false));
}
