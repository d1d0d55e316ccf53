namespace RibbonRoom;

/// <summary>Holds the switch of the daily check-in calendar.</summary>
public class CalendarManager : ConfigManagerBase
{
    private static CalendarManager? _instance;

    private CalendarConfig? _config;

    public static CalendarManager Instance => _instance ??= new();

    public void Init(CalendarConfig? config) => _config = config;

    public bool IsDisableCalendar() => _config?.Disabled ?? false;
}
