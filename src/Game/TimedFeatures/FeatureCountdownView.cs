namespace RibbonRoom;

/// <summary>A feature's remaining time beside a clock, or in its place the word for "finished" or "start".</summary>
public sealed class FeatureCountdownView : Component
{
    public Node CountdownParent = null!;
    public Label CountdownText = null!;
    public Node FinishedParent = null!;
    public Label FinishedText = null!;
    public NodeAnimation? ClockAnimator;

    // Callers set the time every frame; the text is only made when it changes.
    private long? _shownSeconds;

    /// <param name="remainingMs">Milliseconds; below 0 the clock stops for good.</param>
    public void SetRemainingTime(long remainingMs)
    {
        if (remainingMs < 0)
            ShowZeroAndStop();
        else if (TryChangeShownTime(remainingMs))
            CountdownText.Text = TimeTexts.GetCountdownText(remainingMs);
    }

    /// <summary>Always two units, so that the text keeps its width: "08h 24m", "00m 45s".</summary>
    public void SetRemainingTimeInTwoUnits(long remainingMs)
    {
        if (remainingMs < 0)
            ClockAnimator?.Enabled = false;
        if (TryChangeShownTime(remainingMs))
            CountdownText.Text = TimeTexts.GetPaddedCountdownText(remainingMs);
    }

    public void ShowZeroAndStop()
    {
        SetRemainingTime(0);
        ClockAnimator?.Enabled = false;
    }

    /// <summary>The time that is left, or that it is over.</summary>
    public void ShowRemainingTimeOrFinished(long remainingMs)
    {
        if (remainingMs > 0)
            ShowRemainingTime(remainingMs);
        else
            ShowFinished();
    }

    public void ShowFinished() => ShowTextInsteadOfTime("key_finished");

    public void HideCountdownText() => CountdownText.Node.SetActive(false);

    public void ShowRemainingTime(long remainingMs)
    {
        CountdownParent.SetActive(true);
        // The word before it has closed the text; an icon may live to see the next event begin.
        CountdownText.Node.SetActive(true);
        FinishedParent.SetActive(false);
        SetRemainingTime(remainingMs);
    }

    private bool TryChangeShownTime(long remainingMs)
    {
        var before = _shownSeconds;
        _shownSeconds = remainingMs / 1000;
        return _shownSeconds != before;
    }

    private void ShowTextInsteadOfTime(string key)
    {
        var wasTimeShown = TryChangeShownTime(long.MinValue);
        if (!wasTimeShown && FinishedParent.Active)
            return;
        CountdownParent.SetActive(false);
        FinishedParent.SetActive(true);
        HideCountdownText();
        FinishedText.Text = Localizer.GetText(key);
    }
}
