namespace RibbonRoom;

/// <summary>The case's icon on the strip, with the hammers at hand. New ones fly over from the spawner that dropped them.</summary>
public sealed class GuessWhoIcon : EnergyEventIcon, IEventReceiver<RecurringEvent.GuessWhoGainHammerAnimation>
{
    public void OnEvent(RecurringEvent.GuessWhoGainHammerAnimation e) =>
        Gain(e.GainAmount, Live.ShownBoard!.GetWorldPosition(e.Place), rise: 1.1f, landed: null);
}
