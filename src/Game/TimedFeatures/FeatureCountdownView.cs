namespace RibbonRoom;

public sealed class FeatureCountdownView : Component
{
    public Node CountdownParent = null!;
    public Label CountdownText = null!;
    public Node FinishedParent = null!;
    public Label FinishedText = null!;
    public NodeAnimation? ClockAnimation;

    // The time is set in every frame, but the text is only created when it changes.
    private long? _shownSeconds;

    /// <param name="remainingMs">The remaining milliseconds. If the number is negative, 0 is shown and the clock stops.</param>
    public void UpdateCountdownText(long remainingMs)
    {
        if (remainingMs < 0)
            ShowZeroAndStop();
        else if (TryChangeShownSeconds(remainingMs))
            CountdownText.Text = TimeTexts.GetCountdownText(remainingMs);
    }

    /// <summary>Shows the time in two units, so that the text keeps its width: "08h 24m", "00m 45s".</summary>
    public void UpdatePaddedCountdownText(long remainingMs)
    {
        if (remainingMs < 0)
            ClockAnimation?.Enabled = false;
        if (TryChangeShownSeconds(remainingMs))
            CountdownText.Text = TimeTexts.GetZeroPaddedCountdownText(remainingMs);
    }

    public void ShowZeroAndStop()
    {
        UpdateCountdownText(0);
        ClockAnimation?.Enabled = false;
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
        FinishedParent.SetActive(false);
        UpdateCountdownText(remainingMs);
    }

    private bool TryChangeShownSeconds(long remainingMs)
    {
        var before = _shownSeconds;
        _shownSeconds = remainingMs / 1000;
        return _shownSeconds != before;
    }

    private void ShowTextInsteadOfCountdown(string key)
    {
        var wasTimeShown = TryChangeShownSeconds(long.MinValue);
        if (!wasTimeShown && FinishedParent.Active)
            return;
        CountdownParent.SetActive(false);
        FinishedParent.SetActive(true);
        HideCountdownText();
        FinishedText.Text = Localizer.GetText(key);
    }
}
