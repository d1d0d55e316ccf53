/*
 * Keeps the calendar config last passed to Init; without one, or after a null one, the calendar
 * counts as not disabled.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>Holds the switch of the daily check-in calendar.</summary>
public class VeskCalendarManager : VeskManagerBase
{
    private static VeskCalendarManager? _instance;

    private VeskCalendarConfig? _config;

    public static VeskCalendarManager Instance => _instance ??= new();

    public void Init(VeskCalendarConfig? config) => _config = config;

    public bool IsDisableCalendar() => _config?.Disabled ?? false;
}
