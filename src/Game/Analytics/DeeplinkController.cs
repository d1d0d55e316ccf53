/*
 * Takes the environment and the tester media source from the query part of the launch address.
 * Initialize accepts only the values listed as constants, matched with exact case; anything else
 * leaves the property empty.
 */
using System.Web;

namespace VevazAzovaz.Analytics;

/// <summary>Reads the link that the game was opened with. On the desktop that is the setting "LaunchAddress".</summary>
public class DeeplinkController
{
    public const string DevEnv = "dev";
    public const string ProdEnv = "prod";
    public const string QAEnv = "qa";
    public const string TesterMediaRewarded = "qr_tester_rew";
    public const string TesterMediaNonRewarded = "qr_tester_nonrew";

    /// <summary>
    /// Shared by all instances, whereas the values read belong to the instance that ran Initialize.
    /// </summary>
    public static bool IsInitialized { get; private set; }

    public string EnvironmentName { get; private set; } = "";
    public string TesterMediaSource { get; private set; } = "";

    public void Initialize()
    {
        IsInitialized = true;
        // Without a "?" there is no second element, so the query is empty.
        var query = HttpUtility.ParseQueryString(Settings.Get("LaunchAddress").Split('?', 2).ElementAtOrDefault(1) ?? "");
        if (query["env"] is (DevEnv or ProdEnv or QAEnv) and var environment)
            EnvironmentName = environment;
        if (query["qr_tester_media"] is (TesterMediaRewarded or TesterMediaNonRewarded) and var source)
            TesterMediaSource = source;
    }
}
