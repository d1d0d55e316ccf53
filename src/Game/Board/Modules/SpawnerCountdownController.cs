/*
 * Draws the time left until charging ends and removes itself when told to stop. While it runs,
 * each playing tick sets the sector; once SetRunning(false) is called, a closing sequence takes
 * over and destroys the clock at its end.
 */
namespace RibbonRoom;

/// <summary>The little clock on a spawner or chest that is charging; its sector shrinks with the time left.</summary>
public class SpawnerCountdownController : ItemControllerModuleBase
{
    public Picture LoadingBar = null!;
    public Vector2 Place;

    private int _fullChargeMs;
    private bool _leaving;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = Place;
        _fullChargeMs = itemController.Data.GetTimeRequiredToExitCharging();
        _leaving = false;
        ShowTimeLeft();
        PopIn();
    }

    public void SetRunning(bool isRunning)
    {
        // The two flags are opposites, so being unequal means that the clock is already in the
        // wanted state.
        if (isRunning != _leaving)
            return;
        // If charging resumes during the closing sequence, this also cancels the destruction at
        // its end.
        Node.KillTweens();
        _leaving = !isRunning;
        if (isRunning)
            Node.SetScale(1);
        else
        {
            Tween
                .Sequence(Node)
                .Append(Node.ScaleTo(1.35f, 0.2f).With(Ease.OutBack))
                .Join(Tween.Value(LoadingBar.Fill, 0, 0.2f, Show))
                .Append(Node.ScaleTo(0, 0.15f).With(Ease.InQuad))
                .OnComplete(ItemController.DestroySpawnerClock);
        }
    }

    protected override void UpdatePlayingTick()
    {
        if (!_leaving)
            ShowTimeLeft();
    }

    private void ShowTimeLeft()
    {
        // With 15,000 ms left of 60,000 the share is 0.25. A charge time of 0 is skipped, as it
        // cannot be divided by.
        if (_fullChargeMs > 0)
            Show(Math.Clamp((float)(ItemController.Entity.ChargingFinishAtTick - DateUtils.CurrentMillisecond()) / _fullChargeMs, 0, 1));
    }

    private void Show(float shareLeft) => LoadingBar.Fill = shareLeft;
}
