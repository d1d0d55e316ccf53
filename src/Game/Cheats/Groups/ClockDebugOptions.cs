// Options for the clocks and the speed of the game.
public sealed partial class DebugOptions
{
    private const string DateGroup = "15-ChangeDate",
        TimeScaleGroup = "21-Time Scale";
    private const float TimeScaleStep = 0.25f;

    private int EnteredClockOffsetSeconds => ChangeMinute * 60 + ChangeHour * 3600 + ChangeDay * DateUtils.OneDayInSeconds;

    [Option(DateGroup)]
    public string RemoteDateOffset => DateCheats.DescribeClockOffset(JsonUtils.RemoteDateOffsetKey);

    [Option(DateGroup)]
    public string LocalDateOffset => DateCheats.DescribeClockOffset(JsonUtils.LocalDateOffsetKey);

    [Option(DateGroup)]
    public int ChangeDay { get; set; }

    [Option(DateGroup)]
    public int ChangeHour { get; set; }

    [Option(DateGroup)]
    public int ChangeMinute { get; set; }

    /// <summary>The default is 0, so that the button "set" stops the game if no other value was entered.</summary>
    [Option(TimeScaleGroup)]
    public float TimeScale { get; set; }

    [Option(DateGroup)]
    public void ShowDateOffsets()
    {
        LogManager.LogDebugPanelState($"time remote: {RemoteDateOffset}");
        LogManager.LogDebugPanelState($"time local: {LocalDateOffset}");
    }

    [Option(DateGroup)]
    public void ChangeLocalDateOffset() => DateCheats.ShiftClock(server: false, EnteredClockOffsetSeconds);

    [Option(DateGroup)]
    public void ChangeRemoteDateOffset() => DateCheats.ShiftClock(server: true, EnteredClockOffsetSeconds);

    [Option(DateGroup)]
    public void ChangeBothDateOffset()
    {
        ChangeLocalDateOffset();
        ChangeRemoteDateOffset();
    }

    [Option(TimeScaleGroup)]
    public void ResetTimeScale() => DateCheats.SetSpeed(1);

    [Option(TimeScaleGroup)]
    public void FasterTimeScale() => ChangeTimeScale(TimeScaleStep);

    [Option(TimeScaleGroup)]
    public void SlowerTimeScale() => ChangeTimeScale(-TimeScaleStep);

    [Option(TimeScaleGroup)]
    public void SetTimeScale() => DateCheats.SetSpeed(TimeScale);

    private void ChangeTimeScale(float step)
    {
        TimeScale = Math.Max(0, TimeScale + step);
        SetTimeScale();
    }
}
