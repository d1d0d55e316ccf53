namespace RibbonRoom;

/// <summary>
/// The event's icon on the task strip, with the number of hammers. New hammers fly to it from the spawner that gave them.
/// </summary>
public sealed class GuessWhoIcon : OwnCurrencyEventIcon
{
    public void FlyHammersFromSpawner(int hammerCount, Coordinate spawnerCoordinate) =>
        FlyGainedCurrencyToIcon(
            hammerCount,
            CurrentGame.ShownBoard!.Grid.GetWorldPosition(spawnerCoordinate),
            riseHeight: 1.1f,
            onLanded: null
        );
}
