// The clocks and the speed of the game.
public sealed partial class DebugOptions
{
    /// <summary>
    /// The options name their group through these constants, since an attribute accepts only
    /// compile-time values.
    /// </summary>
    private const string ChangeDate = "15-ChangeDate",
        TimeScales = "21-Time Scale";
    private const float TimeScaleStep = 0.25f;

    /// <summary>
    /// Minutes count 60 and hours 3600, so 2 hours and 30 minutes give 7200 + 1800 = 9000 seconds.
    /// Negative entries subtract. With the fields untouched the sum is 0.
    /// </summary>
    private int OffsetSeconds => ChangeMinute * 60 + ChangeHour * 3600 + ChangeDay * DateUtils.OneDayInSeconds;

    [Option(ChangeDate)]
    public string RemoteDateOffset => DateCheats.Describe(JsonUtils.DebugRemoteDateOffset);

    [Option(ChangeDate)]
    public string LocalDateOffset => DateCheats.Describe(JsonUtils.DebugLocalDateOffset);

    [Option(ChangeDate)]
    public int ChangeDay { get; set; }

    [Option(ChangeDate)]
    public int ChangeHour { get; set; }

    [Option(ChangeDate)]
    public int ChangeMinute { get; set; }

    /// <summary>Begins at 0, so that "set" stops the game.</summary>
    [Option(TimeScales)]
    public float TimeScale { get; set; }

    /// <summary>
    /// Builds both texts at the moment of the press, so pressing it before and after a shift lets a
    /// tester compare them in the log.
    /// </summary>
    [Option(ChangeDate)]
    public void ShowDateOffsets()
    {
        LogManager.LogPanelState($"time remote: {RemoteDateOffset}");
        LogManager.LogPanelState($"time local: {LocalDateOffset}");
    }

    [Option(ChangeDate)]
    public void ChangeLocalDateOffset() => DateCheats.ShiftClock(server: false, OffsetSeconds);

    [Option(ChangeDate)]
    public void ChangeRemoteDateOffset() => DateCheats.ShiftClock(server: true, OffsetSeconds);

    /// <summary>
    /// The entered fields stay as they are between the calls, so both clocks move by the same
    /// amount, the local one first.
    /// </summary>
    [Option(ChangeDate)]
    public void ChangeBothDateOffset()
    {
        ChangeLocalDateOffset();
        ChangeRemoteDateOffset();
    }

    [Option(TimeScales)]
    public void ResetTimeScale() => DateCheats.SetSpeed(1);

    [Option(TimeScales)]
    public void FasterTimeScale() => StepTimeScale(TimeScaleStep);

    [Option(TimeScales)]
    public void SlowerTimeScale() => StepTimeScale(-TimeScaleStep);

    [Option(TimeScales)]
    public void SetTimeScale() => DateCheats.SetSpeed(TimeScale);

    /// <summary>
    /// The new value is stored in TimeScale first, because SetTimeScale takes no argument and reads
    /// it from there. Two steps up from 0 give 0.25, then 0.5.
    /// </summary>
    private void StepTimeScale(float step)
    {
        // A step down from 0.25 ends at 0, and further steps down stay there.
        TimeScale = Math.Max(0, TimeScale + step);
        SetTimeScale();
    }
}
