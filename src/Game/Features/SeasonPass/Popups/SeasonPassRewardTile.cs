namespace RibbonRoom;

/// <summary>One reward of a phase.</summary>
public class SeasonPassRewardTile : Component
{
    private const float RewardOffset = 8,
        ClaimableRewardOffset = 38;

    public Picture RewardBackground = null!;
    public RewardView RewardImage = null!;
    public Button ClaimButton = null!;
    public Node CheckMarkImage = null!;
    public Node Glow = null!;
    public Picture RaysPicture = null!;

    protected virtual bool RequiresPaidPass => false;

    protected SeasonPassTrackPopup Popup { get; private set; } = null!;

    protected SeasonPassPhaseData Phase { get; private set; } = null!;

    protected bool IsClaimed => Popup.SavedProgress.IsRewardClaimed(Phase.PhaseID, RequiresPaidPass);

    private List<RewardEntry> Rewards => [.. Phase.GetReward(RequiresPaidPass).GetValidEntries().ReplaceChestsByContents()];

    /// <summary>True if a tap shows the contents. Such a reward is only claimed with the button.</summary>
    protected bool IsChest => Phase.GetReward(RequiresPaidPass)?.ChestSpriteIndex >= 0 || Rewards.Count > 1;

    public bool IsClaimable { get; protected set; }

    public void Initialize(SeasonPassTrackPopup popup, SeasonPassPhaseData phase)
    {
        Popup = popup;
        Phase = phase;
        RaysPicture.Color = popup.Theme.FreeItemGlowColor;
        RewardBackground.Sprite = RequiresPaidPass ? popup.Theme.PaidPhaseBackground : popup.Theme.FreePhaseBackground;
        if (IsChest)
            ShowChest(phase.GetReward(RequiresPaidPass)!.ChestSpriteIndex);
        else
            RewardImage.ShowReward(Rewards.FirstOrDefault());
    }

    /// <param name="isReached">True if the track shows the phase as completed.</param>
    public virtual void Refresh(bool isReached)
    {
        bool wasClaimable = IsClaimable;
        bool hasNeededPass = !RequiresPaidPass || Popup.SavedProgress.IsPaid;
        IsClaimable = isReached && hasNeededPass && !IsClaimed && Rewards.Count > 0;
        bool hasJustBeenClaimed = wasClaimable && !IsClaimable;
        foreach (var part in (Node[])[ClaimButton.Node, Glow])
        {
            if (hasJustBeenClaimed)
                AnimationLoop.HideWithFade(part);
            else
                part.SetActive(IsClaimable);
        }
        CheckMarkImage.SetActive(IsClaimed || (isReached && Rewards.Count == 0));
        RewardImage.Node.GetComponent<Group>()!.Alpha = IsClaimed ? 0.45f : 1;
        UpdateRewardOffset();
    }

    /// <summary>Moves the reward up while the claim button is below it.</summary>
    protected void UpdateRewardOffset() => RewardImage.Node.AnchoredPosition = new(0, IsClaimable ? ClaimableRewardOffset : RewardOffset);

    public void ShowClaimButton()
    {
        if (IsClaimable)
            AnimationLoop.GetByName("PopIn").StartAnimation(ClaimButton.Node);
    }

    public void OnClaimClicked()
    {
        var grantedRewards = Popup.ClaimReward(Phase, RequiresPaidPass);
        if (grantedRewards == null)
            return;
        SoundEffects.PlayButtonPress();
        Refresh(isReached: true);
        PlayClaimAnimation();
        Popup.OnRewardClaimed(Phase);
    }

    public virtual void OnRewardClicked()
    {
        if (IsClaimed)
            return;
        if (IsChest)
            RewardImage.TooltipController.OnClicked();
        else if (IsClaimable)
            OnClaimClicked();
        // For completed phases there is no hint, because the animation is about to unlock the reward.
        else if (Phase.PhaseID >= Popup.ShownReachedPhase)
            ShowHintText("season_pass_dialogue_negative");
    }

    /// <summary>Flies the reward out of its place, and drops the check mark onto it.</summary>
    public void PlayClaimAnimation()
    {
        SoundEffects.Play(SoundController.Sounds.EndlessRewardArrival);
        VisualEffects.Play("GiftBurst", RewardImage.Node.WorldPosition);
        ViewFactory
            .Create<SeasonPassFlyingRewards>(nameof(SeasonPassFlyingRewards), Popup.Node)
            .FlyRewardsFrom(RewardImage.Node.WorldPosition, Rewards);
        AnimationLoop.GetByName("Arrive").StartAnimation(CheckMarkImage);
    }

    protected void ShowHintText(string key) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Show(Node.WorldPosition, Popup.Season.GetText(key));

    private void ShowChest(int index)
    {
        var theme = Popup.Theme;
        index = Math.Clamp(index, 0, theme.ChestImages.Count - 1);
        RewardImage.ShowReward(RewardEntry.CreateChest(index, Rewards) with { Sprite = theme.ChestImages[index] }, opensTooltip: true);
        RewardImage.RewardImage.Node.SetScale(theme.ChestScales[index]);
    }
}
