namespace RibbonRoom;

/// <summary>A feature's remaining time beside a clock, or in its place the word for "finished" or "start".</summary>
public sealed class CountdownBackgroundController : Component
{
    public Node CountdownParent = null!;
    public Label CountdownText = null!;
    public Node FinishedParent = null!;
    public Label FinishedText = null!;
    public AnimationPair? ClockAnimator;

    // Callers set the time every frame; the text is only made when it changes.
    private long? _shown;

    /// <param name="remainingTime">Milliseconds; below 0 the clock stops for good.</param>
    public void SetCountdown(long remainingTime)
    {
        if (remainingTime < 0)
            SetZero();
        else if (IsNew(remainingTime))
            CountdownText.Text = TimeTexts.GetCountdownText(remainingTime);
    }

    /// <summary>Always two units, so that the text keeps its width: "08h 24m", "00m 45s".</summary>
    public void SetCountdownOnly2TimeScope(long remainingTime)
    {
        if (remainingTime < 0)
            ClockAnimator?.Enabled = false;
        if (IsNew(remainingTime))
            CountdownText.Text = TimeTexts.GetTwoUnitText(remainingTime);
    }

    public void SetZero()
    {
        SetCountdown(0);
        ClockAnimator?.Enabled = false;
    }

    /// <summary>The time that is left, or that it is over.</summary>
    public void Show(long remainingTime)
    {
        if (remainingTime > 0)
            ArrangeCountdown(remainingTime);
        else
            ArrangeFinished();
    }

    public void ArrangeFinished() => ShowWord("key_finished");

    public void CloseCountdownText() => CountdownText.Node.SetActive(false);

    public void ArrangeCountdown(long remainingTime)
    {
        CountdownParent.SetActive(true);
        // The word before it has closed the text; an icon may live to see the next event begin.
        CountdownText.Node.SetActive(true);
        FinishedParent.SetActive(false);
        SetCountdown(remainingTime);
    }

    private bool IsNew(long time)
    {
        var before = _shown;
        _shown = time / 1000;
        return _shown != before;
    }

    private void ShowWord(string key)
    {
        if (!IsNew(long.MinValue) && FinishedParent.Active)
            return;
        CountdownParent.SetActive(false);
        FinishedParent.SetActive(true);
        CloseCountdownText();
        FinishedText.Text = Localizer.Text(key);
    }
}
