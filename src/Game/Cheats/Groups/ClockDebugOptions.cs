// Options for the clocks and the speed of the game.
public sealed partial class DebugOptions
{
    /// <summary>
    /// These are const because attribute arguments must be compile-time constants.
    /// </summary>
    private const string DateMenuGroup = "15-ChangeDate",
        TimeScaleMenuGroup = "21-Time Scale";
    private const float TimeScaleStep = 0.25f;

    /// <summary>
    /// Sums the three entered fields, so their signs may differ: 1 hour and -15 minutes give 3600 -
    /// 900 = 2700 seconds. The buttons don't clear the fields, so a second press passes the same
    /// offset again.
    /// </summary>
    private int EnteredClockOffsetSeconds => ChangeMinute * 60 + ChangeHour * 3600 + ChangeDay * DateUtils.SecondsPerDay;

    /// <summary>
    /// Asks ClockCheats at each read; no copy is kept here that could go stale after a shift.
    /// </summary>
    [Option(DateMenuGroup)]
    public string RemoteDateOffset => ClockCheats.DescribeClockOffset(ClockCheats.TesterServerTimeOffsetKey);

    [Option(DateMenuGroup)]
    public string LocalDateOffset => ClockCheats.DescribeClockOffset(ClockCheats.TesterClockOffsetKey);

    [Option(DateMenuGroup)]
    public int ChangeDay { get; set; }

    [Option(DateMenuGroup)]
    public int ChangeHour { get; set; }

    [Option(DateMenuGroup)]
    public int ChangeMinute { get; set; }

    /// <summary>The speed of the game. With the default of 0, the button "set" stops the game.</summary>
    [Option(TimeScaleMenuGroup)]
    public float TimeScale { get; set; }

    [Option(DateMenuGroup)]
    public void ShowDateOffsets()
    {
        LogManager.LogDebugPanelChange($"time remote: {RemoteDateOffset}");
        LogManager.LogDebugPanelChange($"time local: {LocalDateOffset}");
    }

    [Option(DateMenuGroup)]
    public void ChangeLocalDateOffset() => ClockCheats.ShiftClock(server: false, EnteredClockOffsetSeconds);

    [Option(DateMenuGroup)]
    public void ChangeRemoteDateOffset() => ClockCheats.ShiftClock(server: true, EnteredClockOffsetSeconds);

    /// <summary>
    /// Both calls read the same unchanged fields, so both clocks get the same offset. If the local
    /// shift throws, the server clock is not shifted.
    /// </summary>
    [Option(DateMenuGroup)]
    public void ChangeBothDateOffset()
    {
        ChangeLocalDateOffset();
        ChangeRemoteDateOffset();
    }

    [Option(TimeScaleMenuGroup)]
    public void ResetTimeScale() => ClockCheats.SetSpeed(1);

    [Option(TimeScaleMenuGroup)]
    public void FasterTimeScale() => ChangeTimeScale(TimeScaleStep);

    [Option(TimeScaleMenuGroup)]
    public void SlowerTimeScale() => ChangeTimeScale(-TimeScaleStep);

    [Option(TimeScaleMenuGroup)]
    public void SetTimeScale() => ClockCheats.SetSpeed(TimeScale);

    /// <summary>
    /// Steps from the TimeScale field, not from the speed the game runs at: with the field at 0,
    /// "faster" gives 0.25.
    /// </summary>
    private void ChangeTimeScale(float scaleChange)
    {
        // The lower bound keeps the speed from turning negative: 0.1 - 0.25 = -0.15 becomes 0.
        TimeScale = Math.Max(0, TimeScale + scaleChange);
        SetTimeScale();
    }
}
