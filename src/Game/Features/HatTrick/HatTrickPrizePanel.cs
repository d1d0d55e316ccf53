namespace RibbonRoom;

/// <summary>Lies over the stage and shows what was just won: a level's prizes, or the grand prize.</summary>
public sealed class HatTrickPrizePanel : Component
{
    public Group Group = null!;
    public Label RibbonText = null!;
    public Label InfoText = null!;
    public Label PrizeText = null!;
    public Layout Rewards = null!;
    public Button ContinueButton = null!;

    /// <summary>Where the bunny or the box comes to rest.</summary>
    public Node Landing = null!;

    /// <summary>The keys of its texts begin so.</summary>
    public string Texts = "";

    private List<BaseRewardImage> _images = [];
    private bool _isAnswered;

    /// <summary>The room is dark already, but the prizes wait for the bunny.</summary>
    public void Prepare(IReadOnlyList<RewardEntry> prizes)
    {
        var handler = Node.GetInParents<RecurringEventPopupBase>()!.Handler;
        foreach (var (label, key) in ((Label, string)[])[(RibbonText, "completed"), (InfoText, "info"), (PrizeText, "prize")])
            label.Text = handler.Text(Texts + key);
        Rewards.Node.DestroyChildren();
        _images = prizes.ShowIn(Rewards.Node);
        _images.ForEach(image => image.Node.SetScale(0));
        _isAnswered = false;
        ContinueButton.Node.SetActive(false);
        Node.SetActive(true);
        Group.Alpha = 0;
        Group.Fade(1, 0.3f);
    }

    public async Task WaitForContinue()
    {
        foreach (var (i, image) in _images.Index())
            _ = AnimationLoop.Named("PopIn").StartAnim(image.Node).Delay(i * 0.12f);
        ContinueButton.Node.SetActive(true);
        _ = AnimationLoop.Named("PopIn").StartAnim(ContinueButton.Node);
        await Async.Until(() => _isAnswered, Life);
    }

    public void OnContinueClicked() => _isAnswered = true;

    /// <summary>Hands the pictures over where they are.</summary>
    public List<BaseRewardImage> TakePrizes(Node newParent)
    {
        foreach (var image in _images)
        {
            image.Node.KillTweens(complete: true);
            image.Node.SetParent(newParent);
        }
        return _images;
    }

    public void Close() => Group.Fade(0, 0.2f).OnComplete(() => Node.SetActive(false));
}
