namespace VevazAzovaz.Analytics;

/// <summary>The door to the analytics service. The desktop has none, so it never starts and nothing leaves the machine.</summary>
public partial class FirebaseController
{
    public FirebaseStatus FirebaseStatus { get; set; } = FirebaseStatus.INIT_FAILED;

    /// <summary>One parameter of an analytics event.</summary>
    public readonly record struct EventParam(string Key, string Value);
}

/// <summary>How the start of the analytics service went.</summary>
public enum FirebaseStatus
{
    WAITING,
    INIT_SUCCESS,
    INIT_FAILED,
}
