namespace VevazAzovaz.TimedFeatures;

/// <summary>The home icon of a feature that this version does not open; a tap says so.</summary>
public abstract class AnnouncedHomeIcon : BaseHomeIconOuter
{
    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += PopupManager.ShowNotReady;
    }
}

/// <summary>The icon of the safe.</summary>
public class OrlanSafeButtonController : AnnouncedHomeIcon;

/// <summary>The icon of the endless chain of offers.</summary>
public class EndlessTreasureButtonController : AnnouncedHomeIcon;
