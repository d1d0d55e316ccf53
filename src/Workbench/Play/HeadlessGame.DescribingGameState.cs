/*
 * Builds a plain-text snapshot of the running game: a header line for screen, popup and input,
 * then balances and one line per item once a board scene exists. The exceptions for an unreached
 * screen or long-blocked input include this text, so it must also work while the splash screen is
 * showing.
 */
using System.Text;

namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>Describes the open screen and popup, the player's balances, and each item on the board.</summary>
    public string DescribeGameState()
    {
        var text = new StringBuilder($"screen {ScreenName} popup {PopupName} input {(Pointer.IsBlocked ? "blocked" : "free")}");
        var tutorialStep = Tutorials.ActiveStep;
        if (tutorialStep != null)
            text.Append($" lesson {tutorialStep.Id:D} {tutorialStep.Id}");
        text.Append('\n');
        // Board is reached through this instance, so without it only the header line can be given.
        if (BoardSceneController.Instance is null)
            return text.ToString();
        text.Append($"level {User.Level} xp {User.LevelXP} energy {User.Energy} coins {User.Coin} gems {User.Gem}\n");
        if (Board.EventEntity is { } boardEvent)
            text.Append($"event level {boardEvent.Step} points {boardEvent.Progress} energy {boardEvent.GetEventEnergy()}\n");
        // A jelly item 11_2 in column 3, row 4 gives "3,4 11_2 jelly".
        foreach (var item in Board.Items)
            text.Append($"{item.Entity.BoardIndex.x},{item.Entity.BoardIndex.y} {item.Entity}{DescribeItemState(item)}\n");
        return text.ToString();
    }

    private static string DescribeItemState(ItemController item)
    {
        var entity = item.Entity;
        var text = new StringBuilder();
        if (entity.IsJelly)
            text.Append(" jelly");
        if (entity.IsBoxed)
            text.Append(" boxed");
        if (entity.IsBubbled)
            text.Append(" bubble");
        // This state belongs to the cell under the item, not to the item's entity.
        if (item.GetCell().CellEntity.IsLocked)
            text.Append(" cloud");
        if (item.IsSpawner())
            text.Append($" spawner:{entity.SpawnerState}:{entity.CurrentCapacity}");
        return text.ToString();
    }
}
