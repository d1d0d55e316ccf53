namespace RibbonRoom;

public sealed class FeatureCountdownView : Component
{
    public Node CountdownParent = null!;
    public Label CountdownText = null!;
    public Node FinishedTextParent = null!;
    public Label FinishedText = null!;
    public NodeAnimation? ClockIconAnimation;

    // The time is set in every frame, but the text is only created when it changes.
    private long? _shownSeconds;

    /// <param name="remainingMs">The remaining milliseconds. If the number is negative, 0 is shown and the clock icon stops moving.</param>
    public void UpdateCountdownText(long remainingMs)
    {
        if (remainingMs < 0)
            ShowZeroAndStopClockIcon();
        else if (SetShownSecondsIfChanged(remainingMs))
            CountdownText.Text = TimeFormatter.GetCountdownText(remainingMs);
    }

    /// <summary>Shows the time in two units, so that the text keeps its width: "08h 24m", "00m 45s".</summary>
    public void UpdateZeroPaddedCountdownText(long remainingMs)
    {
        if (remainingMs < 0)
            ClockIconAnimation?.Enabled = false;
        if (SetShownSecondsIfChanged(remainingMs))
            CountdownText.Text = TimeFormatter.GetZeroPaddedCountdownText(remainingMs);
    }

    public void ShowZeroAndStopClockIcon()
    {
        UpdateCountdownText(0);
        ClockIconAnimation?.Enabled = false;
    }

    /// <summary>Shows the remaining time or, if there is none, that the event is finished.</summary>
    public void ShowCountdownOrFinishedText(long remainingMs)
    {
        if (remainingMs > 0)
            ShowCountdown(remainingMs);
        else
            ShowFinishedText();
    }

    public void ShowFinishedText() => ShowTextInsteadOfCountdown("key_finished");

    public void HideCountdownText() => CountdownText.Node.SetActive(false);

    public void ShowCountdown(long remainingMs)
    {
        CountdownParent.SetActive(true);
        // The icon of a finished event can be reused for the next event, so the countdown must be shown again.
        CountdownText.Node.SetActive(true);
        FinishedTextParent.SetActive(false);
        UpdateCountdownText(remainingMs);
    }

    private bool SetShownSecondsIfChanged(long remainingMs)
    {
        var before = _shownSeconds;
        _shownSeconds = remainingMs / 1000;
        return _shownSeconds != before;
    }

    private void ShowTextInsteadOfCountdown(string textKey)
    {
        var wasTimeShown = SetShownSecondsIfChanged(long.MinValue);
        if (!wasTimeShown && FinishedTextParent.Active)
            return;
        CountdownParent.SetActive(false);
        FinishedTextParent.SetActive(true);
        HideCountdownText();
        FinishedText.Text = Localizer.GetText(textKey);
    }
}
