using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>What the game may know of the machine. In virtual time a test sets all of it.</summary>
public static class Device
{
    /// <summary>Rules that ask for the platform get the one they were balanced on.</summary>
    public const string Platform = "Android";

    private static readonly long StartTickCount = Environment.TickCount64;
    private const string IdFile = "device-id";
    private static (string Folder, string Id, bool IsKept) _id = ("", "", false);

    // For this thread only: workers go on with the true time.
    [ThreadStatic]
    private static (DateTime UtcNow, double SystemUptime)? _clockOverride;

    /// <summary>The wall clock of virtual time. It outlives a restart, as a real one would.</summary>
    public static DateTime VirtualUtcNow { get; set; } = new(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc);

    /// <summary>The uptime of virtual time.</summary>
    public static double VirtualSystemUptime { get; set; } = 3600;

    public static DateTime UtcNow => _clockOverride?.UtcNow ?? (App.UsesVirtualTime ? VirtualUtcNow : DateTime.UtcNow);
    public static DateTime LocalNow => TimeZoneInfo.ConvertTimeFromUtc(UtcNow, TimeZone);
    public static TimeZoneInfo TimeZone { get; set; } = TimeZoneInfo.Local;

    /// <summary>Seconds that only ever rise, whatever is done to the wall clock.</summary>
    public static double ProgramUptime => App.UsesVirtualTime ? Time.RealSeconds : (Environment.TickCount64 - StartTickCount) / 1000.0;

    /// <summary>
    /// Seconds since the machine was started, also those in which it slept; unlike <see cref="ProgramUptime"/> they go on from one run to the next.
    /// </summary>
    public static double SystemUptime =>
        _clockOverride?.SystemUptime ?? (App.UsesVirtualTime ? VirtualSystemUptime : SystemClock.SecondsSinceBoot);

    /// <summary>Tells one computer from another, and nothing else about it.</summary>
    public static string ComputerHash { get; set; } =
        Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Environment.MachineName)).AsSpan(0, 4));

    /// <summary>Two letters, such as "en".</summary>
    public static string Language { get; set; } = "en";
    public static string Country { get; set; } = "US";

    /// <summary>Whether the system has a network. A window keeps it up to date; in virtual time a test sets it.</summary>
    public static bool IsOnline { get; set; } = true;
    public static string Model => "Desktop";
    public static string OperatingSystem => System.Runtime.InteropServices.RuntimeInformation.OSDescription;

    /// <summary>In the display's own pixels; nothing without a display.</summary>
    public static (int Width, int Height) DisplaySize { get; set; }
    public static int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>What the game copied last.</summary>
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

    /// <summary>Made up at the first start and kept with the player's files: it tells nothing about the machine.</summary>
    public static string Id
    {
        get
        {
            if (_id.Folder != DataFiles.Folder)
                ReadId();
            if (_id.Id == "")
                _id.Id = Rng.CreateId().ToString("N");
            if (!_id.IsKept)
                SaveId();
            return _id.Id;
        }
    }

    /// <summary>Read once, at the start: later another program may hold the file.</summary>
    internal static void ReadId()
    {
        if (DataFiles.ReadText(IdFile) is { Length: > 0 } known)
            _id = (DataFiles.Folder, known, true);
        else
            _id = (DataFiles.Folder, _id.Folder == DataFiles.Folder ? _id.Id : "", false);
    }

    private static void SaveId() =>
        _id.IsKept = DataFiles.TryAndLogError("The device's id cannot be written yet", () => DataFiles.WriteText(IdFile, _id.Id));

    /// <summary>
    /// The host's way to show a title and a text beside the window, and to say when they are clicked. It gives the way to take them back, or
    /// nothing where nothing is shown.
    /// </summary>
    public static Func<string, string, Action, Action?>? ShowNotification { get; set; }

    /// <summary>The host's way to show a web page or a new mail.</summary>
    public static Action<string>? UrlOpener { get; set; }

    /// <summary>Web and mail addresses only: an address may come from a server, and other kinds start programs.</summary>
    public static void OpenUrl(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "https" or "http" or "mailto")
            UrlOpener?.Invoke(address);
        else
            Log.Warning($"The URL cannot be opened: '{address}'");
    }

    internal static (DateTime UtcNow, double SystemUptime) CurrentClocks => (UtcNow, SystemUptime);

    /// <summary>Does what should have been done back then: meanwhile both clocks stand where they stood.</summary>
    internal static void RunWithClockSetTo((DateTime UtcNow, double SystemUptime) then, Action action)
    {
        _clockOverride = then;
        try
        {
            action();
        }
        finally
        {
            _clockOverride = null;
        }
    }

    /// <summary>In virtual time so much passes without a frame, as while the window is minimised.</summary>
    public static void AdvanceVirtualTime(double seconds)
    {
        if (App.UsesVirtualTime)
            VirtualUtcNow = VirtualUtcNow.AddSeconds(seconds);
        VirtualSystemUptime += seconds;
    }
}
