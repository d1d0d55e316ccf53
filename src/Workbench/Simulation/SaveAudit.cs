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
        {
            var hasLeftSave = item.ItemRuntimeData.IsFlyingToTask || item.Data is BoardItemCharge;
            if (hasLeftSave || _placesByItem.ContainsKey(item.Entity))
                continue;
            throw new PlayException(
                $"{item.Entity} lies on the board at {item.Entity.BoardIndex}, but not in the record\n"
                    + $"{string.Join('\n', game.LogMessages.TakeLast(15))}\n{game.DescribeState()}"
            );
        }
    }

    /// <exception cref="PlayException">The record changes when it is saved and read.</exception>
    public void CheckSerialization()
    {
        var json = JsonUtils.SerializeWithRetries(game.Master.BoardEntity);
        var readEntity = JsonUtils.Deserialize<BoardEntity>(json)!;
        readEntity.IsInitialized = game.Master.BoardEntity.IsInitialized;
        var newJson = JsonUtils.SerializeWithRetries(readEntity);
        if (newJson != json)
        {
            var firstDifference = json.Zip(newJson).TakeWhile(pair => pair.First == pair.Second).Count();
            var textAround = json[Math.Max(0, firstDifference - 200)..Math.Min(json.Length, firstDifference + 60)];
            throw new PlayException($"Read again, the record is another one: {textAround}");
        }
        // A start takes an older copy when it finds the newest out of order.
        if (!new SaveRepair(game.Master.MainBoardData).Repair(readEntity))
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
        var before = SerializePlayer();
        game.RunFor(SecondsUntilSaved);
        var now = SerializePlayer();
        crash?.Invoke();
        if (before == null || now == null)
            return;
        var savedEntity = JsonUtils.Load<BoardEntity>(MasterController.MainBoardLabel);
        savedEntity?.IsInitialized = true;
        var saved = JToken.Parse(JsonUtils.SerializeWithRetries(savedEntity));
        var unsavedMember = FindUnsavedMembers(before, now, saved).FirstOrDefault();
        if (unsavedMember != null)
            throw new PlayException(
                $"Nobody asked to save {unsavedMember.Path}: it was {unsavedMember}, and is {saved.SelectToken(unsavedMember.Path)} on the disk"
            );
    }

    private static JToken? SerializePlayer()
    {
        var player = MasterController.Instance?.BoardEntity;
        return player is { IsInitialized: true } ? JToken.Parse(JsonUtils.SerializeWithRetries(player)) : null;
    }

    /// <summary>The members that have stood still since then and are others in the saved record.</summary>
    public static IEnumerable<JToken> FindUnsavedMembers(JToken before, JToken now, JToken saved)
    {
        if (JToken.DeepEquals(before, saved))
            return [];
        if (before is JObject objectBefore && now is JObject objectNow && saved is JObject savedObject)
            return objectBefore
                .Properties()
                .SelectMany(member =>
                    FindUnsavedMembers(
                        member.Value,
                        objectNow[member.Name] ?? JValue.CreateNull(),
                        savedObject[member.Name] ?? JValue.CreateNull()
                    )
                );
        if (before is JArray listBefore && now is JArray listNow && saved is JArray savedList)
        {
            var areSameLength = listBefore.Count == listNow.Count && listBefore.Count == savedList.Count;
            if (areSameLength)
                return listBefore.SelectMany((entry, index) => FindUnsavedMembers(entry, listNow[index], savedList[index]));
        }
        var hasChangedSince = !JToken.DeepEquals(before, now);
        return hasChangedSince ? [] : [before];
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
