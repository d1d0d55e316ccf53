namespace RibbonRoom;

/// <summary>Lies over the stage and shows what was just won: a level's prizes, or the grand prize.</summary>
public sealed class HatTrickRewardPanel : Component
{
    public Group FadeGroup = null!;
    public Label RibbonText = null!;
    public Label InfoText = null!;
    public Label RewardText = null!;
    public Layout RewardRow = null!;
    public Button ContinueButton = null!;

    /// <summary>Where the bunny or the box comes to rest.</summary>
    public Node LandingSpot = null!;

    /// <summary>The keys of its texts begin so.</summary>
    public string TextKeyPrefix = "";

    private List<RewardView> _rewardImages = [];
    private bool _isContinueClicked;

    /// <summary>The room is dark already, but the prizes wait for the bunny.</summary>
    public void OpenWithHiddenRewards(IReadOnlyList<RewardEntry> rewards)
    {
        var handler = Node.GetComponentInParents<RecurringEventPopupBase>()!.Handler;
        RibbonText.Text = handler.GetText(TextKeyPrefix + "completed");
        InfoText.Text = handler.GetText(TextKeyPrefix + "info");
        RewardText.Text = handler.GetText(TextKeyPrefix + "prize");
        RewardRow.Node.DestroyChildren();
        _rewardImages = rewards.CreateRewardViews(RewardRow.Node);
        _rewardImages.ForEach(image => image.Node.SetScale(0));
        _isContinueClicked = false;
        ContinueButton.Node.SetActive(false);
        Node.SetActive(true);
        FadeGroup.Alpha = 0;
        FadeGroup.Fade(1, 0.3f);
    }

    public async Task ShowRewardsAndWait()
    {
        foreach (var (i, image) in _rewardImages.Index())
            _ = AnimationLoop.Named("PopIn").StartAnimation(image.Node).SetDelay(i * 0.12f);
        ContinueButton.Node.SetActive(true);
        _ = AnimationLoop.Named("PopIn").StartAnimation(ContinueButton.Node);
        await Async.WaitUntil(() => _isContinueClicked, DestroyToken);
    }

    public void OnContinueClicked() => _isContinueClicked = true;

    /// <summary>Hands the pictures over where they are.</summary>
    public List<RewardView> TakeRewardImages(Node newParent)
    {
        foreach (var image in _rewardImages)
        {
            image.Node.KillTweens(complete: true);
            image.Node.SetParent(newParent);
        }
        return _rewardImages;
    }

    public void Close() => FadeGroup.Fade(0, 0.2f).OnComplete(() => Node.SetActive(false));
}
