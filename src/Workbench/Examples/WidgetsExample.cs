namespace Workbench;

/// <summary>Keeps the widgets of its view moving, the way a screen would.</summary>
public sealed class WidgetsExample : Component
{
    public Label? TitleText;
    public ProgressBar Bar = null!;
    public CircleFillHandler Ring = null!;
    public CountdownBackgroundController Countdown = null!;
    public NotificationBadge Count = null!;
    public NotificationBadge Mark = null!;
    public WarningText Toast = null!;

    protected override void OnStart()
    {
        Bar.Initialize(20, 3);
        Bar.SetFillAmount(14, new() { UpdateCallback = Bar.SetText });
        Ring.Initialize(10, 2);
        Ring.SetValue(7, animate: true);
        Count.SetNotificationText(3);
        Count.StartNotification(isText: true);
        Mark.StartNotification(isText: false);
        Toast.ThrowWithOptions(Toast.Node.WorldPosition, Localizer.Text("key_warning_boardfull"), new());
    }

    protected override void Update() => Countdown.SetCountdownOnly2TimeScope(3_725_000 - (long)(Time.Now * 1000));
}
