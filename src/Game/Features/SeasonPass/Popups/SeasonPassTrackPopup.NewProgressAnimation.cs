/*
 * Plays the opening sequence of the track: initial scroll, unlocking of a newly bought pass,
 * filling of the progress bar, completion of rows and finally the tutorials. The steps are awaited
 * one after another, because each starts from what the previous one left on screen.
 * ShownPhaseNumber and the bar begin at the old points and are moved to the real ones here.
 * Automatic scrolling gives way as soon as the player scrolls.
 */
using static RibbonRoom.SoundController;

namespace RibbonRoom;

// Animates what is new since the popup was last open: unlocked rewards and new points.
public sealed partial class SeasonPassTrackPopup
{
    /// <summary>
    /// With more phases than this, the speed rises in proportion, so a big jump does not take much
    /// longer than one of four phases.
    /// </summary>
    private const int MaxPhasesAnimatedAtNormalSpeed = 4;
    private const float PauseBetweenAnimationsSeconds = 0.6f,
        SecondsBeforeUnlockAnimation = 1,
        SecondsBetweenRowUpdates = 0.15f,
        BarFillSecondsOfCompletedPhase = 0.45f,
        BarFillSecondsOfCurrentPhase = 1.1f,
        MinBarFillSeconds = 0.4f;

    // The scroll position after the last animation. If the current position differs from it, the player has scrolled.
    private Vector2 _scrollPositionAfterAnimation;
    /// <summary>
    /// Divides the durations of the bar and the row updates. It is never below 1.
    /// </summary>
    private float _animationSpeed = 1;

    private async Task AnimateNewProgress()
    {
        // Only blocks automatic actions. The player can still claim rewards, scroll or close the popup.
        using var automaticActionBlock = InputBlocker.BlockAutomaticActions(this);
        // Scrolling would stutter if the header's animation played at the same time.
        HeaderAnimation.IsFrozen = true;
        SetInitialScrollPosition();
        await WaitUntilOpeningAnimationFinished();
        await ShowBoughtPassAndNewPoints();
        HeaderAnimation.IsFrozen = false;
        StartTutorials();
    }

    private async Task ShowBoughtPassAndNewPoints()
    {
        if (_hasNewlyBoughtPass)
            await AnimateUnlockingOfPaidRewards();
        // Waiting points are those earned but not yet animated here. With new points, the scroll
        // through the whole track is skipped even on the first opening.
        if (SavedSeasonProgress.WaitingPopupPoint > 0)
        {
            await AnimateNewPoints();
            if (FirstClaimableRow is { } row)
                await ScrollToRow(row.Node);
        }
        else if (_isFirstOpeningInSeason)
            await ScrollTrackFromEndToStart();
    }

    /// <summary>
    /// The list is in phase order, so this is the claimable row nearest the top, or null if there
    /// is none.
    /// </summary>
    private SeasonPassTrackRow? FirstClaimableRow => _rowsByPhaseNumber.Find(row => row.HasClaimableReward);

    /// <summary>Scrolls to the place where the animation begins. For a new season this is the end of the track.</summary>
    private void SetInitialScrollPosition()
    {
        // The rows have only just been created, so they are laid out now; the jumps below depend
        // on their positions.
        TrackScrollView.Content.GetComponent<Layout>()!.PlaceChildren();
        bool hasNewPoints = SavedSeasonProgress.WaitingPopupPoint > 0;
        bool willScrollFromEndToStart = _isFirstOpeningInSeason && !hasNewPoints;
        if (willScrollFromEndToStart)
            TrackScrollView.JumpToBottom();
        else if (_hasNewlyBoughtPass)
            TrackScrollView.JumpToTop();
        else if (!hasNewPoints && FirstClaimableRow is { } claimableRow)
            TrackScrollView.JumpToNode(claimableRow.Node);
        else
            TrackScrollView.JumpToNode(GetRowOfPhase(ShownPhaseNumber));
        _scrollPositionAfterAnimation = TrackScrollView.NormalizedPosition;
    }

    /// <summary>Scrolls to a row, unless the player has scrolled since the last animation.</summary>
    private Task ScrollToRow(Node row, float speed = 1)
    {
        if (Vector2.Distance(TrackScrollView.NormalizedPosition, _scrollPositionAfterAnimation) > 0.001f)
            return Task.CompletedTask;
        // The target is stored before the scroll ends. If the player interferes, the position no
        // longer matches it and the next automatic scroll is skipped.
        _scrollPositionAfterAnimation = TrackScrollView.GetScrollPositionCenteredOn(row, isHorizontal: false);
        return TrackScrollView.ScrollToNormalizedPosition(_scrollPositionAfterAnimation, speed, Ease.InOutQuad);
    }

    /// <summary>Returns the row of a phase. After the last phase this is the bonus bank.</summary>
    private Node GetRowOfPhase(int phaseNumber)
    {
        // Row 0 is the free phase, so a phase number is also its index. With 30 phases the list
        // has 31 rows, and phase 31 falls through to the bank, or to the last row if the season
        // has no bank.
        if (phaseNumber < _rowsByPhaseNumber.Count)
            return _rowsByPhaseNumber[phaseNumber].Node;
        return _bankRow?.Node ?? _rowsByPhaseNumber[^1].Node;
    }

    private async Task ScrollTrackFromEndToStart()
    {
        await Async.Delay(PauseBetweenAnimationsSeconds, DestroyToken);
        await ScrollToRow(_rowsByPhaseNumber[0].Node, Theme.InitialScrollSpeed);
    }

    private async Task AnimateUnlockingOfPaidRewards()
    {
        // Waits, so that the player sees the locks before they open.
        await Async.Delay(SecondsBeforeUnlockAnimation, DestroyToken);
        SoundEffects.Play(Sounds.EndlessLockAnimation);
        // Cleared before the rows animate, because each row refreshes its paid tile at the end of
        // its animation and the lock must be gone by then.
        ArePaidRewardsLockedUntilAnimation = false;
        await Task.WhenAll([
            .. _rowsByPhaseNumber.Select(row => row.AnimateUnlockingOfPaidReward()),
            _bankRow?.PlayUnlockAnimation() ?? Task.CompletedTask,
        ]);
        var rewardGrantedWithPass = _rowsByPhaseNumber[0].PaidRewardTile;
        rewardGrantedWithPass?.PlayClaimAnimation();
        await Async.Delay(PauseBetweenAnimationsSeconds, DestroyToken);
    }

    private async Task AnimateNewPoints()
    {
        int points = SavedSeasonProgress.Point;
        int fromPhase = ShownPhaseNumber;
        int toPhase = TrackConfig.GetPhaseNumberAtPoints(points);
        // Speeds up the animation of many phases.
        _animationSpeed = MathF.Max(1, (float)(toPhase - fromPhase) / MaxPhasesAnimatedAtNormalSpeed);
        await FillProgressBarPhaseByPhase(fromPhase, toPhase, points);
        if (fromPhase < toPhase)
            await ShowCompletedPhases(fromPhase, toPhase);
        // Not awaited, so saving does not depend on the bar having shrunk away.
        if (Season.AreAllRewardsEarned)
            _ = ProgressParent.ScaleTo(0, 0.5f).SetEase(Ease.InBack).OnComplete(() => ProgressParent.SetActive(false));
        // Cleared only after the animation. If the sequence ends earlier, the points stay waiting
        // and are animated at the next opening.
        SavedSeasonProgress.WaitingPopupPoint = 0;
        EventRaiser.RequestPlayerDataSave();
    }

    private async Task FillProgressBarPhaseByPhase(int fromPhase, int currentPhase, int points)
    {
        bool hasBonusBank = Season.HasPaidRewards;
        for (int phase = fromPhase; phase < currentPhase; phase++)
        {
            await FillProgressBar(TrackConfig.GetPhaseData(phase)!.TotalPoint, BarFillSecondsOfCompletedPhase);
            SoundEffects.Play(Sounds.SeasonPassMainPopupProgressFull);
            VisualEffects.Play("CounterStars", PhaseNumberBackground.Node.WorldPosition);
            bool isLastPhase = phase == TrackConfig.Phases.Count;
            // Without a bank nothing follows the last phase, so the bar stays full instead of
            // starting on a phase that has no data.
            if (isLastPhase && !hasBonusBank)
                return;
            ShowPhaseWithEmptyBar(phase + 1);
        }
        await FillProgressBar(TrackConfig.GetPointsWithinPhase(points), BarFillSecondsOfCurrentPhase);
    }

    private void ShowPhaseWithEmptyBar(int phaseNumber)
    {
        ShowCurrentPhaseNumber(phaseNumber);
        _ = AnimationPreset.GetByName("Punch").StartAnimation(PhaseNumberBackground.Node);
        ProgressBar.Initialize(TrackConfig.GetPhaseData(phaseNumber)!.TotalPoint, 0);
        ProgressBar.UpdateProgressText();
    }

    private async Task FillProgressBar(int pointsInPhase, float fullBarSeconds)
    {
        int shownPoints = ProgressBar.GetCurrentValue();
        // Covers points that end exactly on a phase boundary: the new phase has 0 points, so
        // neither sound nor animation starts.
        if (pointsInPhase <= shownPoints)
            return;
        SoundEffects.Play(Sounds.SeasonPassMainPopupProgress);
        float filledFraction = (float)(pointsInPhase - shownPoints) / ProgressBar.MaxValue;
        // Going from 20 to 60 of 100 fills 0.4 of the bar. At 1.1 seconds for a full bar that
        // takes 0.44 seconds; at 0.45 it would be 0.18, so the minimum of 0.4 applies. The speed
        // divides the result afterwards, so the final time can be below the minimum.
        ProgressBar.Duration = MathF.Max(filledFraction * fullBarSeconds, MinBarFillSeconds) / _animationSpeed;
        await ProgressBar.AnimateToValueAndWait(pointsInPhase, new() { FillEase = Ease.Linear, OnAnimationUpdated = ShowPointsOfBar });
        ProgressBar.UpdateProgressText();

        void ShowPointsOfBar() =>
            ProgressBar.UpdateProgressText((int)MathF.Round(ProgressBar.GetFilledFraction() * ProgressBar.MaxValue), ProgressBar.MaxValue);
    }

    /// <summary>Moves the line between completed and future phases down, and shows the new claim buttons.</summary>
    private async Task ShowCompletedPhases(int fromPhase, int toPhase)
    {
        SoundEffects.Play(Sounds.SeasonPassPhaseOpen);
        if (fromPhase < _rowsByPhaseNumber.Count)
            await _rowsByPhaseNumber[fromPhase].HidePhaseDivider();
        // Must change before the rows are updated, since they compare their phase with this number
        // to decide whether they are completed.
        ShownPhaseNumber = toPhase;
        // Started without waiting, so that the rows light up while the track moves. It is awaited
        // after the loop.
        var scrolling = ScrollToRow(GetRowOfPhase(toPhase));
        // From phase 2 to 5 this takes rows 2, 3 and 4. Row 5 is the new current phase and only
        // gets the divider.
        foreach (var row in _rowsByPhaseNumber.Skip(fromPhase).Take(toPhase - fromPhase))
        {
            row.UpdateTrackRow();
            row.ShowClaimButtons();
            await Async.Delay(SecondsBetweenRowUpdates / _animationSpeed, DestroyToken);
        }
        await scrolling;
        _bankRow?.UpdateBankRow();
        if (toPhase < _rowsByPhaseNumber.Count)
            await _rowsByPhaseNumber[toPhase].ShowPhaseDivider();
        SoundEffects.Play(Sounds.SeasonPassMainPopupPhaseClose);
    }
}
