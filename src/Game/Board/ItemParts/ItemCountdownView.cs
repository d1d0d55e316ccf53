/*
 * Shows the charging time left as the filled fraction of a sector, recalculated while the item is
 * charging on the board. Hiding plays a closing sequence that finally removes the part through
 * Parts.Hide. Meanwhile _isDisappearing holds back the regular updates, which would otherwise
 * overwrite the sector as it empties.
 */
namespace RibbonRoom;

/// <summary>The small clock on a charging spawner or chest. Its colored sector shows the remaining time.</summary>
public class ItemCountdownView : ItemViewPart
{
    private const float GrowSeconds = 0.2f,
        ShrinkSeconds = 0.15f,
        GrownScale = 1.35f;

    public Picture RemainingTimeSector = null!;
    public Vector2 CountdownPosition;

    private int _fullChargingTimeMs;
    private bool _isDisappearing;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = CountdownPosition;
        _fullChargingTimeMs = itemController.Data.GetChargeTimeMs();
        // A pooled view may come back after its closing sequence, which leaves this set.
        _isDisappearing = false;
        UpdateRemainingTime();
        PlayAppearAnimation();
    }

    public void SetShown(bool isShown)
    {
        var wasShown = !_isDisappearing;
        if (isShown == wasShown)
            return;
        // Stops a closing sequence in progress, whose OnComplete would otherwise remove the
        // countdown that is being shown again.
        Node.KillTweens();
        _isDisappearing = !isShown;
        if (isShown)
            Node.SetScale(1);
        else
        {
            Tween
                .CreateSequence(Node)
                .Append(Node.ScaleTo(GrownScale, GrowSeconds).SetEase(Ease.OutBack))
                .AppendInParallel(Tween.AnimateValue(RemainingTimeSector.Fill, 0, GrowSeconds, SetRemainingTimeFraction))
                .Append(Node.ScaleTo(0, ShrinkSeconds).SetEase(Ease.InQuad))
                .OnComplete(ItemController.Parts.Hide<ItemCountdownView>);
        }
    }

    protected override void UpdateWhilePlaying()
    {
        if (!_isDisappearing)
            UpdateRemainingTime();
    }

    private void UpdateRemainingTime()
    {
        // A charge time of 0 would mean dividing by zero. With 60000 ms in full and 15000 ms left
        // the fraction is 0.25, and once the finish time has passed the clamp keeps it at 0.
        if (_fullChargingTimeMs > 0)
            SetRemainingTimeFraction(
                Math.Clamp(
                    (float)(ItemController.Entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / _fullChargingTimeMs,
                    0,
                    1
                )
            );
    }

    private void SetRemainingTimeFraction(float remainingFraction) => RemainingTimeSector.Fill = remainingFraction;
}
