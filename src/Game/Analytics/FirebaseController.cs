using System.Globalization;

namespace VevazAzovaz.Analytics;

/// <summary>The door to the analytics service. The desktop has none, so it never starts and nothing leaves the machine.</summary>
public partial class FirebaseController
{
    /// <summary>A build that has a service for reports sets this before the game starts.</summary>
    public static Func<IReports>? PlatformReports { get; set; }

    public FirebaseStatus FirebaseStatus { get; set; } = FirebaseStatus.INIT_FAILED;

    /// <summary>None where nobody listens.</summary>
    public IReports? Reports { get; private set; }

    public async Task Initialize(AnalyticsEntity? analyticsEntity)
    {
        if (PlatformReports?.Invoke() is not { } reports)
            return;
        FirebaseStatus = FirebaseStatus.WAITING;
        if (!await reports.Connect())
        {
            FirebaseStatus = FirebaseStatus.INIT_FAILED;
            return;
        }
        reports.SetUserID(analyticsEntity?.IdentifierEntity.DeviceID ?? Device.Id);
        Reports = reports;
        FirebaseStatus = FirebaseStatus.INIT_SUCCESS;
    }

    /// <summary>One value of a report: a whole number, a fraction or a text.</summary>
    public readonly record struct EventParam
    {
        public EventParam(string key, long value) => (Key, Val) = (key, value);

        public EventParam(string key, double value) => (Key, Val) = (key, value);

        public EventParam(string key, string value) => (Key, Val) = (key, value);

        public string Key { get; }

        public object Val { get; }

        public string Value() => Convert.ToString(Val, CultureInfo.InvariantCulture) ?? "";

        public override string ToString() => $" [ {Key} {Value()} ] ";
    }
}

/// <summary>How the start of the analytics service went.</summary>
public enum FirebaseStatus
{
    WAITING,
    INIT_SUCCESS,
    INIT_FAILED,
}
