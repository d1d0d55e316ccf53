namespace RibbonRoom;

/// <summary>A message shown while the game starts.</summary>
public class SplashDialogConfig
{
    /// <summary>How often the message may be shown on one device.</summary>
    public int retry;

    public string? attribute;
    public List<SplashDialogText>? msg_list;
}

/// <summary>A message in one language.</summary>
public class SplashDialogText
{
    public string lang = "";
    public string msg = "";
}
