/*
 * Shows a phase's reward and lets the player claim it. Initialize stores the popup and the phase
 * and draws the reward, and UpdateRewardTile then derives the button, glow, check mark and
 * position from the popup's saved progress. A claim goes through the popup first; only if it
 * grants something does the tile update itself, play the animation and report back. Subclasses
 * switch to the paid reward through RequiresPaidPass and can adjust the result of an update.
 */
namespace RibbonRoom;

/// <summary>Shows the reward for one level (phase) of the season pass.</summary>
public class SeasonPassRewardTile : Component
{
    private const float RewardOffsetY = 8,
        RewardOffsetYAboveClaimButton = 38;

    public Picture RewardBackground = null!;
    public RewardView RewardImage = null!;
    public Button ClaimButton = null!;
    public Node CheckMarkImage = null!;
    public Node GlowNode = null!;
    public Picture RaysPicture = null!;

    /// <summary>
    /// Selects which of the phase's two rewards the tile reads, checks and claims, so the same code
    /// serves both columns.
    /// </summary>
    protected virtual bool RequiresPaidPass => false;

    protected SeasonPassTrackPopup Popup { get; private set; } = null!;

    protected SeasonTrackPhaseConfig TrackPhase { get; private set; } = null!;

    protected bool IsRewardClaimed => Popup.SavedSeasonProgress.IsRewardClaimed(TrackPhase.PhaseID, RequiresPaidPass);

    /// <summary>
    /// Built anew on each read, with chests already replaced by what they contain. A single chest
    /// with three rewards therefore counts as 3 and not as 1.
    /// </summary>
    private List<RewardEntry> Rewards => [.. TrackPhase.GetReward(RequiresPaidPass).GetValidRewards().ReplaceChestsWithContents()];

    /// <summary>True if the reward is shown as a chest. A tap on the chest only shows its contents.</summary>
    protected bool IsRewardShownAsChest => TrackPhase.GetReward(RequiresPaidPass)?.ChestSpriteIndex >= 0 || Rewards.Count > 1;

    /// <summary>
    /// Also serves as the memory of the last update, from which the next one sees that a claim has
    /// just happened.
    /// </summary>
    public bool IsRewardClaimable { get; protected set; }

    public void Initialize(SeasonPassTrackPopup popup, SeasonTrackPhaseConfig phase)
    {
        Popup = popup;
        TrackPhase = phase;
        RaysPicture.Color = popup.Theme.FreeItemGlowColor;
        RewardBackground.Sprite = RequiresPaidPass ? popup.Theme.PaidPhaseBackground : popup.Theme.FreePhaseBackground;
        if (IsRewardShownAsChest)
            ShowRewardAsChest(phase.GetReward(RequiresPaidPass)!.ChestSpriteIndex);
        else
            RewardImage.ShowReward(Rewards.FirstOrDefault());
    }

    /// <param name="isPhaseCompleted">True if the track shows the phase as completed.</param>
    public virtual void UpdateRewardTile(bool isPhaseCompleted)
    {
        // Has to be read before the next lines overwrite the property.
        bool wasClaimable = IsRewardClaimable;
        bool hasNeededPass = !RequiresPaidPass || Popup.SavedSeasonProgress.IsPaid;
        IsRewardClaimable = isPhaseCompleted && hasNeededPass && !IsRewardClaimed && Rewards.Count > 0;
        // True only in the update that takes the claimable state away. The button and the glow
        // then fade out, while in other updates they switch at once.
        bool hasJustBeenClaimed = wasClaimable && !IsRewardClaimable;
        foreach (var part in (Node[])[ClaimButton.Node, GlowNode])
        {
            if (hasJustBeenClaimed)
                AnimationPreset.HideWithFade(part);
            else
                part.SetActive(IsRewardClaimable);
        }
        // A completed phase without rewards has nothing to claim, so it gets its check mark right
        // away.
        CheckMarkImage.SetActive(IsRewardClaimed || (isPhaseCompleted && Rewards.Count == 0));
        RewardImage.Node.GetComponent<Group>()!.Alpha = IsRewardClaimed ? 0.45f : 1;
        UpdateRewardOffset();
    }

    /// <summary>Moves the reward up while the claim button is below it.</summary>
    protected void UpdateRewardOffset() =>
        RewardImage.Node.AnchoredPosition = new(0, IsRewardClaimable ? RewardOffsetYAboveClaimButton : RewardOffsetY);

    /// <summary>
    /// Animates a button that UpdateRewardTile has already made visible, so it belongs after that
    /// update.
    /// </summary>
    public void ShowClaimButton()
    {
        if (IsRewardClaimable)
            AnimationPreset.GetByName("PopIn").StartAnimation(ClaimButton.Node);
    }

    public void OnClaimClicked()
    {
        var grantedRewards = Popup.ClaimReward(TrackPhase, RequiresPaidPass);
        // Null means that nothing was granted, so the tile stays as it is, without sound or
        // animation.
        if (grantedRewards == null)
            return;
        SoundEffects.PlaySoundOfButtonPress();
        // Follows the claim, because the update reads the saved progress to find the reward
        // claimed.
        UpdateRewardTile(isPhaseCompleted: true);
        PlayClaimAnimation();
        Popup.OnRewardClaimed(TrackPhase);
    }

    public virtual void OnRewardClicked()
    {
        if (IsRewardClaimed)
            return;
        // Tested before the claimable state, so a tap on a claimable chest still only shows its
        // contents, and claiming it takes the button.
        if (IsRewardShownAsChest)
            RewardImage.TooltipOpener.OnClicked();
        else if (IsRewardClaimable)
            OnClaimClicked();
        // Completed phases need no hint, because the animation is about to unlock their reward.
        else if (TrackPhase.PhaseID >= Popup.ShownPhaseNumber)
            ShowHintText("season_pass_dialogue_negative");
    }

    public void PlayClaimAnimation()
    {
        SoundEffects.Play(SoundController.Sounds.EndlessRewardArrival);
        VisualEffects.Play("GiftBurst", RewardImage.Node.WorldPosition);
        ViewFactory
            .Create<SeasonPassFlyingRewards>(nameof(SeasonPassFlyingRewards), Popup.Node)
            .FlyRewardsFrom(RewardImage.Node.WorldPosition, Rewards);
        AnimationPreset.GetByName("Arrive").StartAnimation(CheckMarkImage);
    }

    protected void ShowHintText(string textKey) => CurrentGame.WarningTexts.Show(Node.WorldPosition, Popup.Season.GetSeasonText(textKey));

    private void ShowRewardAsChest(int chestSpriteIndex)
    {
        var theme = Popup.Theme;
        // Keeps the index within the theme's pictures: with 3 of them, 5 becomes 2, and -1,
        // possible when several rewards come without a chest picture, becomes 0. The theme needs
        // at least one picture, because Clamp throws if the upper limit is below 0.
        int existingSpriteIndex = Math.Clamp(chestSpriteIndex, 0, theme.ChestImages.Count - 1);
        var chest = RewardEntry.CreateForChest(existingSpriteIndex, Rewards) with { Sprite = theme.ChestImages[existingSpriteIndex] };
        RewardImage.ShowReward(chest, opensTooltip: true);
        // Uses the same index as the picture, so the theme's scales must be in the same order as
        // its chest pictures and as many.
        RewardImage.RewardImage.Node.SetScale(theme.ChestScales[existingSpriteIndex]);
    }
}
