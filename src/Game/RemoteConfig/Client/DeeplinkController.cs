namespace RibbonRoom;

/// <summary>
/// Reads options from the link with which the game was opened. On the desktop, the setting "LaunchAddress" contains this link.
/// </summary>
public class DeeplinkController
{
    public const string DevelopmentEnvironment = "dev";
    public const string ProductionEnvironment = "prod";
    public const string QAEnvironment = "qa";
    public const string TestMediaSourceWithReward = "qr_tester_rew";
    public const string TestMediaSourceWithoutReward = "qr_tester_nonrew";

    public string ConfigEnvironmentName { get; private set; } = "";
    public string MediaSourceOverride { get; private set; } = "";

    public void Initialize()
    {
        var link = AppSettings.Get("LaunchAddress");
        if (link != "")
            LogManager.LogAlways("DeeplinkController OnDeepLinkActivated:  " + link);
        var query = link.Split('?').ElementAtOrDefault(1) ?? "";
        foreach (var parameter in query.Split('&'))
            ApplyUrlParameter(parameter.Split('='));
    }

    /// <summary>If the link contains a parameter twice, the last value is used, even if it is invalid.</summary>
    private void ApplyUrlParameter(string[] keyAndValue)
    {
        if (keyAndValue is ["env", var environment])
            ConfigEnvironmentName = environment is DevelopmentEnvironment or ProductionEnvironment or QAEnvironment ? environment : "";
        else if (keyAndValue is ["qr_tester_media", var source])
            MediaSourceOverride = source is TestMediaSourceWithReward or TestMediaSourceWithoutReward ? source : "";
    }
}
