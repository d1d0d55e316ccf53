namespace VevazAzovaz.TimedFeatures;

/// <summary>The wheel's icon at home. It is there for as long as a spin can be had, and counts down to midnight.</summary>
public sealed class DailyJackpotButtonController
    : BaseHomeIcon,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<MetaEvent.ActivateDailyJackpot>,
        IEventReceiver<TaskEvent.DailyJackpotDismissed>
{
    public DailyCountdown Countdown = null!;

    public override void EnableButtonComponent()
    {
        var wheel = DailyJackpotHandler.Current;
        ButtonComponent!.Node.SetActive(wheel?.IsShownAtHome() == true);
        ArrangeNotification(wheel?.SpinLevel == 0, "", isText: false);
    }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        Rearrange();
        // A player who already knows the wheel needs no lesson on it.
        if (!e.BoardEntity.User.SeenDailyJackpotBefore || !Lessons.IsPending(TutorialIndex.Tutorial_124))
            return;
        Lessons.Skip(TutorialIndex.Tutorial_124);
        Lessons.Skip(TutorialIndex.Tutorial_125);
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e) => Rearrange();

    public void OnEvent(MetaEvent.ActivateDailyJackpot e) => Rearrange();

    public void OnEvent(TaskEvent.DailyJackpotDismissed e) => Rearrange();

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += () => PopupManager.ShowDailyJackpotClick(isUserClick: true);
    }

    protected override void UpdateTick()
    {
        if (IsButtonComponentEnabled())
            Countdown.Show(DateUtils.GetRemaniningTimeToMidnight(useUTC: false));
    }

    private void Rearrange()
    {
        EnableButtonComponent();
        EventBus<MetaEvent.ArrangeHomeUIButtons>.Raise(new());
    }
}
