namespace VevazAzovaz.RecurringEvents;

public class OrlansArtStudioRenovationConfig(VeskRecurringEventConfigItem remoteConfig)
    : RecurringEventConfig<OrlansArtStudioRenovationAddressable>(remoteConfig);

/// <summary>What the studio is made of.</summary>
public class OrlansArtStudioRenovationAddressable : RecurringEventAddressableBase
{
    /// <summary>The figure, with a clip for each step that begins as the one before has ended.</summary>
    public string Studio = "";

    /// <summary>What each step brings.</summary>
    public List<Sprite> StepImages = [];

    public Sprite? PointImage;
}
