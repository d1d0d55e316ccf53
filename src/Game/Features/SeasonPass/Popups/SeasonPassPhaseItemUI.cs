/*
 * Sets up one row of the track and keeps its two presents in step with the phase the popup has
 * reached. Initialize must run first, because the other methods read the popup and the phase it
 * stores. Refresh then passes the reached state to both presents, while Unlock and the divider
 * methods are animations that callers can await. The paid present is optional, and a row without
 * one skips its part.
 */
namespace RibbonRoom;

/// <summary>A row of the track: the phase's number on the rail, and its presents on both sides.</summary>
public sealed class SeasonPassPhaseItemUI : Component
{
    private const float DividerSeconds = 0.35f;

    public SeasonPassClaimableController FreeClaimableController = null!;
    public SeasonPassPaidClaimableController? PaidClaimableController;
    public Picture Tile = null!;
    public Picture VerticalDivider = null!;
    public Picture PhaseNoBackground = null!;
    public Label PhaseNo = null!;
    public Picture HeartIcon = null!;

    /// <summary>Lies under the phase in progress.</summary>
    public Node PhaseDivider = null!;

    private SeasonPassUIController _popup = null!;
    private SeasonPassPhaseData _phase = null!;

    private bool IsFreePhase => _phase.PhaseID == SeasonPassItemEntity.FreePhaseID;
    /// <summary>
    /// The phase in progress is not reached yet: with ReachedPhase at 3, phase 2 is reached and
    /// phase 3 is not. The free phase counts as reached from the start.
    /// </summary>
    private bool IsReached => IsFreePhase || _phase.PhaseID < _popup.ReachedPhase;

    public void Initialize(SeasonPassUIController popup, SeasonPassPhaseData phase)
    {
        (_popup, _phase) = (popup, phase);
        (Tile.Sprite, Tile.Color, Tile.Alpha) = (popup.Look.TileIcon, popup.Look.AlternateColor2, popup.Look.TileAlpha / 255f);
        (PhaseNoBackground.Sprite, HeartIcon.Sprite) = (popup.Look.ScoreUI, popup.Look.PhaseHeartIcon);
        PhaseNo.Text = $"{phase.PhaseID}";
        PhaseNo.Node.SetActive(!IsFreePhase);
        HeartIcon.Node.SetActive(IsFreePhase);
        FreeClaimableController.Initialize(popup, phase);
        PaidClaimableController?.Initialize(popup, phase);
        PhaseDivider.SetActive(!IsFreePhase && phase.PhaseID == popup.ReachedPhase);
        // Comes after both presents are initialized, because refreshing them needs their popup and
        // phase.
        Refresh();
    }

    /// <summary>
    /// A missing paid present counts as not waiting.
    /// </summary>
    public bool HasWaitingPresent => FreeClaimableController.IsWaiting || PaidClaimableController is { IsWaiting: true };

    public void Refresh()
    {
        VerticalDivider.Color = IsReached ? _popup.Look.ProgressColorClaim : _popup.Look.AlternateColor;
        FreeClaimableController.Refresh(IsReached);
        PaidClaimableController?.Refresh(IsReached);
    }

    public void EnableClaimButtons()
    {
        AnimationLoop.Named("Punch").StartAnim(PhaseNoBackground.Node);
        FreeClaimableController.EnableClaimButton();
        PaidClaimableController?.EnableClaimButton();
    }

    public async Task Unlock()
    {
        if (PaidClaimableController is not { } paid)
            return;
        // The refresh sets the lock's visibility at once, so it has to wait until the opening
        // animation is over. The popup must no longer be locked by then, or the refresh hides the
        // claim button again.
        await paid.Unlock();
        paid.Refresh(IsReached);
        paid.EnableClaimButton();
    }

    public async Task DisappearPhaseDivider()
    {
        // Only the width shrinks to 0, and the node is switched off after that, so the animation
        // stays visible to its end.
        await PhaseDivider.ScaleTo(new Vector2(0, 1), DividerSeconds).With(Ease.InQuad).Wait(Life);
        PhaseDivider.SetActive(false);
    }

    public async Task AppearPhaseDivider()
    {
        PhaseDivider.SetActive(true);
        // Starts at zero width, so the divider grows into place instead of showing at full size
        // first.
        PhaseDivider.Scale = new(0, 1);
        await PhaseDivider.ScaleTo(1, DividerSeconds).With(Ease.OutBack).Wait(Life);
    }
}
