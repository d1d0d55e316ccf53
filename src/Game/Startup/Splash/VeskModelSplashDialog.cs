namespace VevazAzovaz.RemoteConfig;

/// <summary>A message shown while the game starts.</summary>
public class VeskModelSplashDialog
{
    /// <summary>How many times it may be shown on one device.</summary>
    public int retry;

    public string? attribute;
    public List<VeskLocalizedString>? msg_list;
}

/// <summary>A message in one language.</summary>
public class VeskLocalizedString
{
    public string lang = "";
    public string msg = "";
}
