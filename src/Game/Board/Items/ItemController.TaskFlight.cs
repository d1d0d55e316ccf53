/*
 * Sends the item to a goal on a task card by creating a new FlightToTaskCard for each call and
 * returning the task of its Play method.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public AnimationPreset FlightToTaskCardAnimation = null!;
    public AnimationPreset ScaleAnimationDuringFlightToTaskCard = null!;

    /// <inheritdoc cref="FlightToTaskCard"/>
    public Task FlyToTaskCard(TaskCardController card, int goalIndex) => new FlightToTaskCard(this, card, goalIndex).Play();
}
