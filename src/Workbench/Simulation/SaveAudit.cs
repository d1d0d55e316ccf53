using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Checks the save data after each frame: it must contain every item on the board, and no item twice.</summary>
internal sealed class SaveAudit(HeadlessGame game)
{
    // The game writes its changes to the disk every three seconds.
    private const float SecondsUntilSaveIsWritten = 5;

    private readonly Dictionary<object, string> _saveLocationsByItem = new(ReferenceEqualityComparer.Instance);

    /// <exception cref="HeadlessGameException">An item is in two places, or on the board but not in the save data.</exception>
    public void CheckItemsAreSavedOnce()
    {
        if (!game.AcceptsInput || game.GameRoot.PlayerSave is not { IsInitialized: true } player)
            return;
        _saveLocationsByItem.Clear();
        RegisterLocationsOfSavedItems(player);
        if (BoardSceneController.Instance?.BoardController is not { IsInitialized: true } board)
            return;
        foreach (var item in board.Items)
            ThrowIfMissingInSave(item);
    }

    private void RegisterLocationsOfSavedItems(PlayerSave player)
    {
        RegisterItemsAtLocation("the board", player.Positions);
        RegisterItemsAtLocation("the bag", player.Inventory);
        player.User.ActiveRewards.ForEach(reward => RegisterItemsAtLocation("the won items", reward));
        foreach (var eventRun in player.BoardEventEntities)
        {
            RegisterItemsAtLocation($"the board of event {eventRun.Index}", eventRun.Positions);
            RegisterItemsAtLocation($"the bag of event {eventRun.Index}", eventRun.Inventory);
            eventRun.ActiveRewards.ForEach(reward => RegisterItemsAtLocation($"the won items of event {eventRun.Index}", reward));
        }
    }

    private void ThrowIfMissingInSave(ItemController item)
    {
        // Items that fly to a task or charge a machine are still on the board, but no longer in the save data.
        var hasLeftSave = item.Locks.IsFlyingToTask || item.Data is MachineChargeBoardItem;
        if (!hasLeftSave && !_saveLocationsByItem.ContainsKey(item.Entity))
            throw new HeadlessGameException(
                $"{item.Entity} is on the board at {item.Entity.BoardIndex}, but not in the save\n"
                    + $"{string.Join('\n', game.LogMessages.TakeLast(15))}\n{game.DescribeGameState()}"
            );
    }

    /// <exception cref="HeadlessGameException">The save data changes when it is written and read again.</exception>
    public void CheckSaveSerialization()
    {
        var json = JsonUtils.SerializeWithRetries(game.GameRoot.PlayerSave);
        var readEntity = JsonUtils.Deserialize<PlayerSave>(json)!;
        readEntity.IsInitialized = game.GameRoot.PlayerSave.IsInitialized;
        var newJson = JsonUtils.SerializeWithRetries(readEntity);
        if (newJson != json)
            throw new HeadlessGameException(
                $"The save changes when it is written and read again, near the end of this text: {GetTextAroundFirstDifference(json, newJson)}"
            );
        // If the written save needed a repair, the next start would load an older copy.
        var wasSaveFaultless = new DamagedSaveRepair(CurrentGame.MainBoardData).RepairSave(readEntity);
        if (!wasSaveFaultless)
            throw new HeadlessGameException($"The game wrote a save that the next start must repair: {game.LogMessages[^1]}");
    }

    private static string GetTextAroundFirstDifference(string json, string newJson)
    {
        var firstDifference = json.Zip(newJson).TakeWhile(pair => pair.First == pair.Second).Count();
        return json[Math.Max(0, firstDifference - 200)..Math.Min(json.Length, firstDifference + 60)];
    }

    /// <summary>Waits until all requested changes are written, then crashes the game.</summary>
    /// <exception cref="HeadlessGameException">A change was not saved.</exception>
    public void CrashGameAndCheckSave() => CheckSaveFile(game.SimulateCrash);

    /// <summary>Plays on until all requested changes are written, then compares the save file with the game.</summary>
    /// <param name="simulateCrash">
    /// Crashes the game before the save file is read. Without it the game keeps running, and changes that are not on the disk yet count as
    /// saved.
    /// </param>
    /// <exception cref="HeadlessGameException">A change would be lost in a crash, because no code requested to save it.</exception>
    public void CheckSaveFile(Action? simulateCrash = null)
    {
        var valuesToSave = SerializePlayerSaveIfLoaded();
        game.RunFor(SecondsUntilSaveIsWritten);
        var valuesAfterSaving = SerializePlayerSaveIfLoaded();
        simulateCrash?.Invoke();
        if (valuesToSave != null && valuesAfterSaving != null)
            ThrowIfValueIsUnsaved(valuesToSave, valuesAfterSaving);
    }

    private static void ThrowIfValueIsUnsaved(JToken before, JToken now)
    {
        var savedEntity = StoredSaves.LoadSave<PlayerSave>(SaveKeys.Player);
        savedEntity?.IsInitialized = true;
        var saved = JToken.Parse(JsonUtils.SerializeWithRetries(savedEntity));
        var unsavedMember = FindUnsavedValues(before, now, saved).FirstOrDefault();
        if (unsavedMember != null)
            throw new HeadlessGameException(
                $"{unsavedMember.Path} changed, but was not saved: it is {unsavedMember} in the game, and {saved.SelectToken(unsavedMember.Path)} on the disk"
            );
    }

    private static JToken? SerializePlayerSaveIfLoaded()
    {
        var player = GameRoot.Instance?.PlayerSave;
        return player is { IsInitialized: true } ? JToken.Parse(JsonUtils.SerializeWithRetries(player)) : null;
    }

    /// <summary>
    /// Returns the members that have not changed between the two snapshots of the game, but have another value in the saved data.
    /// </summary>
    public static IEnumerable<JToken> FindUnsavedValues(JToken before, JToken now, JToken saved)
    {
        if (JToken.DeepEquals(before, saved))
            return [];
        if (before is JObject objectBefore && now is JObject objectNow && saved is JObject savedObject)
            return objectBefore
                .Properties()
                .SelectMany(member =>
                    FindUnsavedValues(
                        member.Value,
                        objectNow[member.Name] ?? JValue.CreateNull(),
                        savedObject[member.Name] ?? JValue.CreateNull()
                    )
                );
        if (before is JArray listBefore && now is JArray listNow && saved is JArray savedList)
        {
            var areSameLength = listBefore.Count == listNow.Count && listBefore.Count == savedList.Count;
            if (areSameLength)
                return listBefore.SelectMany((entry, index) => FindUnsavedValues(entry, listNow[index], savedList[index]));
        }
        var isStillBeingSaved = !JToken.DeepEquals(before, now);
        return isStillBeingSaved ? [] : [before];
    }

    private void RegisterItemsAtLocation(string location, List<BoardPositionEntity> positions) =>
        positions.ForEach(position => RegisterItemsAtLocation($"{location} at {position.Index}", position.Item));

    private void RegisterItemsAtLocation(string location, InventoryEntity inventory)
    {
        inventory.InventoryItems.ForEach(item => RegisterItemsAtLocation(location, item));
        inventory.SpawnerItems.ForEach(shelved => RegisterItemsAtLocation($"the shelf of {location}", shelved.ItemEntity));
    }

    private void RegisterItemsAtLocation(string location, object? item)
    {
        if (item != null && !_saveLocationsByItem.TryAdd(item, location))
            throw new HeadlessGameException($"{item} is saved twice: in {_saveLocationsByItem[item]} and in {location}");
    }
}
