using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>What a Linux desktop can do where SDL cannot be loaded, because the system is older than it.</summary>
internal static class SdlFallback
{
    /// <summary>From a word such as "de_AT.UTF-8".</summary>
    public static string Language => (Environment.GetEnvironmentVariable("LANG") ?? "").Split('_')[0];

    /// <summary>Shows it with the first that is there.</summary>
    public static void ShowError(string title, string text)
    {
        (string Name, string[] Arguments)[] programs =
        [
            ("zenity", ["--error", "--no-markup", "--width", "420", "--title", title, "--text", text]),
            ("kdialog", ["--title", title, "--error", text]),
            ("notify-send", [title, text]),
            ("xmessage", ["-center", text]),
        ];
        foreach (var (name, arguments) in programs)
        {
            try
            {
                using var program = Process.Start(name, arguments);
                program.WaitForExit();
                return;
            }
            catch (Win32Exception)
            {
                // Another desktop has another one.
            }
        }
    }
}
