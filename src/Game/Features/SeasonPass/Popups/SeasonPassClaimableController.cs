/*
 * Shows one present of a phase, as a single prize or as a chest, and lets the player claim it.
 * Initialize sets the picture but not the state, so Refresh must follow to set the button, glow,
 * tick and height. ClaimClicked asks the popup to claim, redraws, celebrates and then reports back
 * to the popup. Paid presents differ through IsPaid, which picks the reward, the background and
 * the claim record.
 */
namespace RibbonRoom;

/// <summary>One present of a phase.</summary>
public class SeasonPassClaimableController : Component
{
    /// <summary>
    /// Heights for MakeRoom: a present that can be claimed lies 30 units higher than one that
    /// cannot.
    /// </summary>
    private const float Place = 8,
        RaisedPlace = 38;

    public Picture RewardBackground = null!;
    public BaseRewardImage RewardImage = null!;
    public Button ClaimButton = null!;
    public Node TickImage = null!;
    public Node Glow = null!;
    public Picture Rays = null!;

    protected virtual bool IsPaid => false;

    protected SeasonPassUIController Popup { get; private set; } = null!;

    protected SeasonPassPhaseData Phase { get; private set; } = null!;

    protected bool IsClaimed => Popup.Record.IsPhaseItemClaimed(Phase.PhaseID, IsPaid);

    /// <summary>
    /// Reads and unpacks the reward again on each access, so nothing has to be kept in step with
    /// the phase.
    /// </summary>
    private List<RewardEntry> Prizes => [.. Phase.GetReward(IsPaid).Read().Unpack()];

    /// <summary>A chest shows what is in it on tap, and is claimed only with the button.</summary>
    protected bool IsChest => Phase.GetReward(IsPaid)?.ChestSpriteIndex >= 0 || Prizes.Count > 1;

    /// <summary>Whether it waits for the player's tap.</summary>
    public bool IsWaiting { get; protected set; }

    public void Initialize(SeasonPassUIController popup, SeasonPassPhaseData phase)
    {
        (Popup, Phase) = (popup, phase);
        Rays.Color = popup.Look.FreeItemGlowColor;
        RewardBackground.Sprite = IsPaid ? popup.Look.PaidPhaseBackground : popup.Look.FreePhaseBackground;
        if (IsChest)
            ShowChest(phase.GetReward(IsPaid)!.ChestSpriteIndex);
        else
            RewardImage.Show(Prizes.FirstOrDefault());
    }

    /// <param name="isReached">Whether the phase counts as complete on screen.</param>
    public virtual void Refresh(bool isReached)
    {
        // Kept so that the button and glow fade only when waiting ends, as after a claim. If they
        // were not waiting before, they switch off at once.
        bool wasWaiting = IsWaiting;
        // All must hold: phase reached, not yet claimed, something to give and, for a paid
        // present, a pass.
        IsWaiting = isReached && !IsClaimed && Prizes.Count > 0 && (!IsPaid || Popup.Record.IsPaid);
        foreach (var part in (Node[])[ClaimButton.Node, Glow])
            if (wasWaiting && !IsWaiting)
                AnimationLoop.FadeAway(part);
            else
                part.SetActive(IsWaiting);
        // A reached phase with no prize is ticked too, as there is nothing to claim in it.
        TickImage.SetActive(IsClaimed || (isReached && Prizes.Count == 0));
        RewardImage.Node.Get<Group>()!.Alpha = IsClaimed ? 0.45f : 1;
        MakeRoom();
    }

    /// <summary>The present lies in the middle, and higher while it can be claimed.</summary>
    protected void MakeRoom() => RewardImage.Node.AnchoredPosition = new(0, IsWaiting ? RaisedPlace : Place);

    /// <summary>
    /// Only plays the button's entrance and changes no state, so Refresh must have set IsWaiting
    /// before.
    /// </summary>
    public void EnableClaimButton()
    {
        if (IsWaiting)
            AnimationLoop.Named("PopIn").StartAnim(ClaimButton.Node);
    }

    public void ClaimClicked()
    {
        // Null means that nothing was claimed, so there is no sound, no redraw and no report.
        if (Popup.Claim(Phase, IsPaid) == null)
            return;
        SoundRaiser.RaiseButtonPress();
        // Comes before Celebrate, because it switches on the tick that Celebrate animates.
        Refresh(isReached: true);
        Celebrate();
        Popup.OnClaimed(Phase);
    }

    public virtual void ItemClicked()
    {
        if (IsClaimed)
            return;
        // Tested before IsWaiting, so tapping a chest shows its contents even when it could be
        // claimed.
        if (IsChest)
            RewardImage.InfoController.OnClicked();
        else if (IsWaiting)
            ClaimClicked();
        // Else its lock is about to spring open.
        else if (Phase.PhaseID >= Popup.ReachedPhase)
            Say("season_pass_dialogue_negative");
    }

    /// <summary>The present jumps out of its place, and the tick drops onto it.</summary>
    public void Celebrate()
    {
        SoundRaiser.Raise(SoundController.Sounds.EndlessRewardArrival);
        Effects.Play("GiftBurst", RewardImage.Node.WorldPosition);
        Views.Create<SeasonPassFlyingRewards>(nameof(SeasonPassFlyingRewards), Popup.Node).Fly(RewardImage.Node.WorldPosition, Prizes);
        AnimationLoop.Named("Arrive").StartAnim(TickImage);
    }

    protected void Say(string key) =>
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(Node.WorldPosition, Popup.Season.Text(key));

    private void ShowChest(int index)
    {
        var look = Popup.Look;
        // A reward with several prizes counts as a chest even if its index is negative: -1 becomes
        // 0, and with four images 6 becomes 3. The look needs at least one chest image, and a
        // scale for each.
        index = Math.Clamp(index, 0, look.ChestImages.Count - 1);
        RewardImage.Show(RewardEntry.Chest(index, Prizes) with { Picture = look.ChestImages[index] }, tellsMore: true);
        RewardImage.RewardImage.Node.SetScale(look.ChestScales[index]);
    }
}
