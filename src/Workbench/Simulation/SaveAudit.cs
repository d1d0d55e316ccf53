using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// Looks through the player's record after each frame: a save of that moment must neither double an item nor lose one that lies on
/// the board.
/// </summary>
internal sealed class SaveAudit(HeadlessGame game)
{
    // Saves are gathered, and the store is flushed every three seconds.
    private const float SecondsUntilSaved = 5;

    private readonly Dictionary<object, string> _placesByItem = new(ReferenceEqualityComparer.Instance);

    /// <exception cref="PlayException">Something is in two places, or on the board alone.</exception>
    public void CheckItems()
    {
        if (!game.AcceptsInput || game.Master.BoardEntity is not { IsInitialized: true } player)
            return;
        _placesByItem.Clear();
        AddItems("the board", player.Positions);
        AddItems("the bag", player.Inventory);
        player.User.ActiveRewards.ForEach(reward => AddItems("the won items", reward));
        foreach (var turn in player.BoardEventEntities)
        {
            AddItems($"the board of event {turn.Index}", turn.Positions);
            AddItems($"the bag of event {turn.Index}", turn.Inventory);
            turn.ActiveRewards.ForEach(reward => AddItems($"the won items of event {turn.Index}", reward));
        }

        if (SceneController.Instance?.BoardController is not { IsInitialized: true } board)
            return;
        // What a customer takes, or a machine, has left the record when it sets off.
        foreach (var item in board.Items)
            if (!item.ItemRuntimeData.IsFlyingToTask && item.Data is not BoardItemCharge && !_placesByItem.ContainsKey(item.Entity))
                throw new PlayException(
                    $"{item.Entity} lies on the board at {item.Entity.BoardIndex}, but not in the record\n"
                        + $"{string.Join('\n', game.LogMessages.TakeLast(15))}\n{game.DescribeState()}"
                );
    }

    /// <exception cref="PlayException">The record changes when it is saved and read.</exception>
    public void CheckSerialization()
    {
        var text = JsonUtils.SerializeWithRetries(game.Master.BoardEntity);
        var read = JsonUtils.Deserialize<BoardEntity>(text)!;
        read.IsInitialized = game.Master.BoardEntity.IsInitialized;
        var again = JsonUtils.SerializeWithRetries(read);
        var at = text.Zip(again).TakeWhile(pair => pair.First == pair.Second).Count();
        if (text != again)
            throw new PlayException(
                $"Read again, the record is another one: {text[Math.Max(0, at - 200)..Math.Min(text.Length, at + 60)]}"
            );
        // A start takes an older copy when it finds the newest out of order.
        if (!new SaveRepair(game.Master.MainBoardData).Repair(read))
            throw new PlayException($"The next start would mend what the game itself has saved: {game.LogMessages[^1]}");
    }

    /// <summary>Crashes once all that was asked to be saved has had the time for it.</summary>
    /// <exception cref="PlayException">A change is lost for which nobody asked.</exception>
    public void CrashAndCheckSave() => CheckSaveFile(game.SimulateCrash);

    /// <summary>Plays on until all that was asked to be saved has had the time for it.</summary>
    /// <param name="crash">Without one the store is read as it is, whether or not it is on the disk yet.</param>
    /// <exception cref="PlayException">A change would be lost in a crash, for nobody asked to save it.</exception>
    public void CheckSaveFile(Action? crash = null)
    {
        var then = Read();
        game.RunFor(SecondsUntilSaved);
        var now = Read();
        crash?.Invoke();
        if (then == null || now == null)
            return;
        var disk = JsonUtils.Load<BoardEntity>(MasterController.MainBoardLabel);
        disk?.IsInitialized = true;
        var stored = JToken.Parse(JsonUtils.SerializeWithRetries(disk));
        if (FindUnsavedMembers(then, now, stored).FirstOrDefault() is { } member)
            throw new PlayException(
                $"Nobody asked to save {member.Path}: it was {member}, and is {stored.SelectToken(member.Path)} on the disk"
            );

        JToken? Read() =>
            MasterController.Instance?.BoardEntity is { IsInitialized: true } player
                ? JToken.Parse(JsonUtils.SerializeWithRetries(player))
                : null;
    }

    /// <summary>The members that have stood still since then and are others in the saved record.</summary>
    public static IEnumerable<JToken> FindUnsavedMembers(JToken before, JToken now, JToken saved)
    {
        if (JToken.DeepEquals(before, saved))
            return [];
        return (before, now, saved) switch
        {
            (JObject a, JObject b, JObject c) => a.Properties()
                .SelectMany(member =>
                    FindUnsavedMembers(member.Value, b[member.Name] ?? JValue.CreateNull(), c[member.Name] ?? JValue.CreateNull())
                ),
            (JArray a, JArray b, JArray c) when a.Count == b.Count && a.Count == c.Count => a.SelectMany(
                (entry, index) => FindUnsavedMembers(entry, b[index], c[index])
            ),
            _ => JToken.DeepEquals(before, now) ? [before] : [],
        };
    }

    private void AddItems(string place, List<BoardPositionEntity> positions) =>
        positions.ForEach(position => AddItems($"{place} at {position.Index}", position.Item));

    private void AddItems(string place, InventoryEntity inventory)
    {
        inventory.InventoryItems.ForEach(item => AddItems(place, item));
        inventory.SpawnerItems.ForEach(shelved => AddItems($"the shelf of {place}", shelved.ItemEntity));
    }

    private void AddItems(string place, object? item)
    {
        if (item != null && !_placesByItem.TryAdd(item, place))
            throw new PlayException($"{item} is in {_placesByItem[item]} and in {place}");
    }
}
