using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>
/// Information about the computer, including its clocks. In tests with virtual time, only frames advance the clocks, and the tests set all
/// other values.
/// </summary>
public static class Device
{
    /// <summary>The game uses the rules for this platform on all systems, because it was balanced for Android.</summary>
    public const string PlatformForConfigRules = "Android";

    private static readonly long ProgramStartTickCount = Environment.TickCount64;
    private const string IdFileName = "device-id";
    private static (string Folder, string Id, bool IsKept) _cachedId = ("", "", false);

    // The clocks while RunWithClockSetTo runs. They are set for this thread only, so that background threads continue with the real time.
    [ThreadStatic]
    private static (DateTime UtcNow, double SystemUptime)? _clockOverride;

    /// <summary>The date and time in virtual time. It continues after a restart, like a real clock.</summary>
    public static DateTime VirtualUtcNow { get; set; } = new(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc);

    public static double VirtualSystemUptimeSeconds { get; set; } = 3600;

    public static DateTime UtcNow => _clockOverride?.UtcNow ?? (App.UsesVirtualTime ? VirtualUtcNow : DateTime.UtcNow);
    public static DateTime LocalNow => TimeZoneInfo.ConvertTimeFromUtc(UtcNow, TimeZone);
    public static TimeZoneInfo TimeZone { get; set; } = TimeZoneInfo.Local;

    /// <summary>Seconds since the program started, which are not affected by changes of the system clock.</summary>
    public static double ProgramUptimeSeconds =>
        App.UsesVirtualTime ? Time.RealSeconds : (Environment.TickCount64 - ProgramStartTickCount) / 1000.0;

    /// <summary>
    /// Seconds since the computer started, including sleep. Unlike <see cref="ProgramUptimeSeconds"/>, they continue when the game is
    /// restarted.
    /// </summary>
    public static double SystemUptimeSeconds =>
        _clockOverride?.SystemUptime ?? (App.UsesVirtualTime ? VirtualSystemUptimeSeconds : UptimeClock.SecondsSinceBoot);

    public static string ComputerNameHash { get; set; } =
        Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Environment.MachineName)).AsSpan(0, 4));

    /// <summary>Two letters, such as "en".</summary>
    public static string Language { get; set; } = "en";
    public static string Country { get; set; } = "US";

    /// <summary>True if the system has a network connection. Updated by the game window. Tests in virtual time set it themselves.</summary>
    public static bool IsOnline { get; set; } = true;
    public static string Model => "Desktop";
    public static string OperatingSystem => System.Runtime.InteropServices.RuntimeInformation.OSDescription;

    /// <summary>The size in physical pixels, or 0 without a display.</summary>
    public static (int Width, int Height) DisplaySize { get; set; }
    public static int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>The text that the game last copied to the clipboard.</summary>
    public static string Clipboard
    {
        get;
        set
        {
            field = value;
            ClipboardWriter?.Invoke(value);
        }
    } = "";

    internal static Action<string>? ClipboardWriter { get; set; }

    /// <summary>A random id that is created at the first start and saved with the player's files.</summary>
    public static string Id
    {
        get
        {
            if (_cachedId.Folder != PlayerDataFiles.Folder)
                LoadId();
            if (_cachedId.Id == "")
                _cachedId.Id = Rng.CreateGuid().ToString("N");
            if (!_cachedId.IsKept)
                SaveId();
            return _cachedId.Id;
        }
    }

    /// <summary>Reads the id once, at the start, because another program may lock the file later.</summary>
    internal static void LoadId()
    {
        var savedId = PlayerDataFiles.ReadText(IdFileName) ?? "";
        if (savedId != "")
        {
            _cachedId = (PlayerDataFiles.Folder, savedId, true);
            return;
        }
        var unsavedId = _cachedId.Folder == PlayerDataFiles.Folder ? _cachedId.Id : "";
        _cachedId = (PlayerDataFiles.Folder, unsavedId, false);
    }

    private static void SaveId() =>
        _cachedId.IsKept = PlayerDataFiles.TryFileActionOrLogError("The device's id cannot be written yet", () =>
            PlayerDataFiles.WriteText(IdFileName, _cachedId.Id)
        );

    /// <summary>
    /// Shows a notification of the system. The parameters are title, text and click callback. Returns an action that removes the
    /// notification, or null if none is shown.
    /// </summary>
    public static Func<string, string, Action, Action?>? SystemNotificationSender { get; set; }

    /// <summary>Opens a web page or a new mail.</summary>
    public static Action<string>? UrlOpener { get; set; }

    /// <summary>Opens web and mail addresses only, because an address may come from a server, and other kinds can start programs.</summary>
    public static void OpenUrl(string url)
    {
        if (Uri.TryCreate(url, UriKind.Absolute, out var uri) && uri.Scheme is "https" or "http" or "mailto")
            UrlOpener?.Invoke(url);
        else
            Log.Warning($"The URL cannot be opened: '{url}'");
    }

    internal static (DateTime UtcNow, double SystemUptime) CurrentTimeAndUptime => (UtcNow, SystemUptimeSeconds);

    /// <summary>
    /// Runs an action that should have run earlier. While it runs, the date and the system uptime are set to that earlier time.
    /// </summary>
    internal static void RunWithClockSetTo((DateTime UtcNow, double SystemUptime) earlierTime, Action action)
    {
        _clockOverride = earlierTime;
        try
        {
            action();
        }
        finally
        {
            _clockOverride = null;
        }
    }

    public static void AdvanceVirtualTime(double seconds)
    {
        if (App.UsesVirtualTime)
            VirtualUtcNow = VirtualUtcNow.AddSeconds(seconds);
        VirtualSystemUptimeSeconds += seconds;
    }
}
