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

/// <summary>The icon of the daily jackpot.</summary>
public class DailyJackpotButtonController : AnnouncedHomeIcon;

/// <summary>The icon of the safe.</summary>
public class OrlanSafeButtonController : AnnouncedHomeIcon;

/// <summary>The icon of the endless chain of offers.</summary>
public class EndlessTreasureButtonController : AnnouncedHomeIcon;

/// <summary>The icon of the daily calendar.</summary>
public class CalendarButtonControllerOuter : AnnouncedHomeIcon
{
    public void Initialize() => EnableButtonComponent();
}

/// <summary>The icon of the discovery box. It holds no boxes back, so it only passes the way home on to its next link.</summary>
public class DiscoveryBoxButtonController : AnnouncedHomeIcon,
    IEventReceiver<BoardEvent.InitializeBoard>,
    IEventReceiver<MetaEvent.HandleWaitingNewItemBoxProcessAnimation>,
    IEventReceiver<MetaEvent.ProcessFeatureButtons>
{
    public override FeatureIconType IconType => FeatureIconType.CROWN;

    public void OnEvent(BoardEvent.InitializeBoard e) => EnableButtonComponent();

    public void OnEvent(MetaEvent.HandleWaitingNewItemBoxProcessAnimation e) =>
        EventBus<MetaEvent.HandleWaitingRewardAnimations>.Raise(new(false, e.CurrentCamera));

    public void OnEvent(MetaEvent.ProcessFeatureButtons e)
    {
        if (e.IconType != FeatureIconType.NONE) EventBus<MetaEvent.AnimateFeatureButtons>.Raise(new(e.IconType));
        else if (!e.IsNonRegular) EventBus<MetaEvent.AnimateFeatureButtons>.Raise(new(FeatureIconType.PIGGY_BANK));
    }
}
