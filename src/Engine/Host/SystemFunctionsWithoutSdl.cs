using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Replaces some functions of SDL on Linux systems that are too old to load it.</summary>
internal static class SystemFunctionsWithoutSdl
{
    /// <summary>The language code from the environment variable LANG, such as "de" for "de_AT.UTF-8".</summary>
    public static string SystemLanguageCode => (Environment.GetEnvironmentVariable("LANG") ?? "").Split('_')[0];

    /// <summary>Shows an error with a program of the desktop.</summary>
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
                // This program is not installed, so the next one is tried.
            }
        }
    }
}
