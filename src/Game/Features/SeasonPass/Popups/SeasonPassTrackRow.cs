/*
 * Shows one phase of the track with its free reward and, if the row has one, its paid reward. The
 * popup calls Initialize once, and later calls the update and animation methods when its shown
 * phase moves on or a bought pass is unlocked. Whether the row counts as completed is worked out
 * anew from the popup's ShownPhaseNumber, so that number must be changed before the row is
 * updated.
 */
namespace RibbonRoom;

/// <summary>A row of the track, with a phase and its rewards.</summary>
public sealed class SeasonPassTrackRow : Component
{
    private const float PhaseDividerAnimationSeconds = 0.35f;

    public SeasonPassRewardTile FreeRewardTile = null!;
    /// <summary>
    /// Null in rows without a paid side, so each use allows for that.
    /// </summary>
    public SeasonPassPaidRewardTile? PaidRewardTile;
    public Picture RowBackground = null!;
    public Picture VerticalDivider = null!;
    public Picture PhaseNumberBackground = null!;
    public Label PhaseNumberText = null!;
    public Picture FreePhaseIcon = null!;

    /// <summary>The line below the current phase.</summary>
    public Node PhaseDivider = null!;

    private SeasonPassTrackPopup _popup = null!;
    private SeasonTrackPhaseConfig _phase = null!;

    private bool IsFreePhase => _phase.PhaseID == SavedSeasonEntity.FreePhaseId;
    /// <summary>
    /// The current phase itself is not completed: with ShownPhaseNumber 3, phases 1 and 2 are, and
    /// 3 is not. The free phase always counts as completed.
    /// </summary>
    private bool IsPhaseCompleted => IsFreePhase || _phase.PhaseID < _popup.ShownPhaseNumber;

    public void Initialize(SeasonPassTrackPopup popup, SeasonTrackPhaseConfig phase)
    {
        _popup = popup;
        _phase = phase;
        RowBackground.Sprite = popup.Theme.TileIcon;
        RowBackground.Color = popup.Theme.AlternateColor2;
        // The theme stores alpha from 0 to 255, while the picture takes a fraction; 51 becomes
        // 0.2.
        RowBackground.Alpha = popup.Theme.TileAlpha / 255f;
        PhaseNumberBackground.Sprite = popup.Theme.ScoreUI;
        FreePhaseIcon.Sprite = popup.Theme.PhaseHeartIcon;
        PhaseNumberText.Text = $"{phase.PhaseID}";
        PhaseNumberText.Node.SetActive(!IsFreePhase);
        FreePhaseIcon.Node.SetActive(IsFreePhase);
        FreeRewardTile.Initialize(popup, phase);
        PaidRewardTile?.Initialize(popup, phase);
        PhaseDivider.SetActive(!IsFreePhase && phase.PhaseID == popup.ShownPhaseNumber);
        // Comes after the tiles are initialized, because it updates them too.
        UpdateTrackRow();
    }

    public bool HasClaimableReward => FreeRewardTile.IsRewardClaimable || PaidRewardTile is { IsRewardClaimable: true };

    public void UpdateTrackRow()
    {
        VerticalDivider.Color = IsPhaseCompleted ? _popup.Theme.ProgressColorClaim : _popup.Theme.AlternateColor;
        FreeRewardTile.UpdateRewardTile(IsPhaseCompleted);
        PaidRewardTile?.UpdateRewardTile(IsPhaseCompleted);
    }

    public void ShowClaimButtons()
    {
        AnimationPreset.GetByName("Punch").StartAnimation(PhaseNumberBackground.Node);
        FreeRewardTile.ShowClaimButton();
        PaidRewardTile?.ShowClaimButton();
    }

    public async Task AnimateUnlockingOfPaidReward()
    {
        if (PaidRewardTile is not { } paid)
            return;
        await paid.PlayUnlockAnimation();
        // The tile is refreshed only after the unlock animation, so the lock stays visible while
        // it opens.
        paid.UpdateRewardTile(IsPhaseCompleted);
        paid.ShowClaimButton();
    }

    public async Task HidePhaseDivider()
    {
        // Shrinks only the width. The node is switched off after the wait, or the line would
        // vanish at once.
        await PhaseDivider.ScaleTo(new Vector2(0, 1), PhaseDividerAnimationSeconds).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        PhaseDivider.SetActive(false);
    }

    public async Task ShowPhaseDivider()
    {
        PhaseDivider.SetActive(true);
        // Starts at zero width, the state in which hiding ends, so that the line grows out of
        // nothing.
        PhaseDivider.Scale = new(0, 1);
        await PhaseDivider.ScaleTo(1, PhaseDividerAnimationSeconds).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
    }
}
