namespace RibbonRoom;

/// <summary>The case's icon on the strip, with the hammers at hand. New ones fly over from the spawner that dropped them.</summary>
public sealed class GuessWhoIcon : EnergyEventIcon
{
    public void ShowHammers(int amount, Coordinate spawner) =>
        ShowGainedCurrency(amount, CurrentGame.ShownBoard!.GetWorldPosition(spawner), riseHeight: 1.1f, onLanded: null);
}
