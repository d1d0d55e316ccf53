namespace RibbonRoom;

/// <summary>Checks and repairs loaded saves, and replaces missing parts.</summary>
/// <param name="board">The main board, which determines what a new player has.</param>
public sealed class DamagedSaveRepair(BoardData board) : SaveRecoveryRules<PlayerSave>
{
    private const int MaxPlayerLevel = 10_000,
        MaxCurrencyAmount = 1_000_000_000;

    public override Func<Type, object?> ReplacementFactoryForUnreadableParts => CreateMissingSavePart;

    public static bool HasAllRequiredSaveParts(PlayerSave? playerSave) =>
        playerSave
            is {
                Positions: not null,
                Meta: not null,
                Settings: not null,
                Inventory: not null,
                BoardTask: not null,
                User: { ActiveRewards: not null, Boosters: not null, Level: >= 1 }
            };

    /// <summary>Repairs the save if all its main parts exist. Returns true only if nothing had to be repaired.</summary>
    public override bool TryRepairValuesOfReadableSave(PlayerSave? save) => HasAllRequiredSaveParts(save) && RepairSave(save!);

    public override bool IsDamagedSaveUsable(PlayerSave? save) => save?.User != null;

    /// <summary>
    /// Replaces missing values with those of a new player, removes empty entries, and logs all changes. Returns true if nothing had to be
    /// changed.
    /// </summary>
    public bool RepairSave(PlayerSave playerSave)
    {
        var changes = AddMissingValues(playerSave);
        RepairInvalidNumbers(playerSave, changes);
        if (changes.Count == 0)
            return true;
        LogManager.LogWarningAlways($"The save was repaired: {string.Join(", ", changes)}");
        return false;
    }

    /// <summary>
    /// Returns the paths of all missing values. Returns none if the save also contains wrong numbers, because the whole save is then
    /// unreliable.
    /// </summary>
    public override List<string> FindPathsOfMissingValues(PlayerSave save)
    {
        if (!HasAllRequiredSaveParts(save))
            return [];
        var missingValues = AddMissingValues(save);
        List<string> wrongNumbers = [];
        RepairInvalidNumbers(save, wrongNumbers);
        return wrongNumbers.Count > 0 ? [] : missingValues;
    }

    /// <summary>
    /// Creates a missing part with the values of a new player. The constructor without arguments would leave the values empty.
    /// </summary>
    private object? CreateMissingSavePart(Type type)
    {
        if (type == typeof(PlayerSave) || type == typeof(UserEntity))
            return null;
        var constructorWithBoard = type.GetConstructor([typeof(BoardData)]);
        if (constructorWithBoard != null)
            return constructorWithBoard.Invoke([board]);
        var constructorWithSwitch = type.GetConstructor([typeof(bool)]);
        return constructorWithSwitch?.Invoke([true]);
    }

    private List<string> AddMissingValues(PlayerSave playerSave)
    {
        var filler = new MissingValueFiller(CreateMissingSavePart, type => type == typeof(BoardPositionEntity));
        AddMissingBoosters(playerSave.User, filler.PathsOfRepairedValues);
        playerSave.User.AvatarEntity ??= new AvatarEntity(playerSave.Meta?.MetaLevel ?? 1);
        // If this fails, the incomplete save is still used, because it is better than none.
        Log.RunAndLogErrors(() => filler.FillMissingValuesOfObject(playerSave));
        return filler.PathsOfRepairedValues;
    }

    private void RepairInvalidNumbers(PlayerSave playerSave, List<string> changes)
    {
        RepairCurrencies(playerSave.User, changes);
        RepairPlayerLevel(playerSave.User, changes);
        RepairCharacterLevel(playerSave.Meta, changes);
    }

    // Adds boosters that an older save does not contain. A won booster without an entry would not be saved.
    private void AddMissingBoosters(UserEntity user, List<string> changes)
    {
        var isComplete = user.Boosters?.Contains(null!) == false && user.Boosters.Count >= board.BoosterItemList.Count;
        if (isComplete)
            return;
        var savedBoosters = user.Boosters ?? [];
        user.CreateBoosters(board);
        var newBoosters = user.Boosters!;
        user.Boosters = [.. newBoosters.Select((newBooster, index) => savedBoosters.ElementAtOrDefault(index) ?? newBooster)];
        changes.AddRange(savedBoosters.Index().Where(saved => saved.Item == null).Select(saved => $".User.Boosters[{saved.Index}]"));
    }

    /// <summary>Limits all currencies to valid amounts. With a negative amount, the player could never buy anything again.</summary>
    private static void RepairCurrencies(UserEntity user, List<string> changes)
    {
        user.Coin = ClampAndLog(user.Coin, nameof(user.Coin));
        user.Gem = ClampAndLog(user.Gem, nameof(user.Gem));
        user.Energy = ClampAndLog(user.Energy, nameof(user.Energy));
        user.TotalXP = ClampAndLog(user.TotalXP, nameof(user.TotalXP));
        user.LevelXP = ClampAndLog(user.LevelXP, nameof(user.LevelXP));

        int ClampAndLog(int amount, string name)
        {
            if (amount is < 0 or > MaxCurrencyAmount)
                changes.Add($"{name} {amount}");
            return Math.Clamp(amount, 0, MaxCurrencyAmount);
        }
    }

    /// <summary>Replaces an invalid level by the one that belongs to the player's total XP.</summary>
    private void RepairPlayerLevel(UserEntity user, List<string> changes)
    {
        if (user.Level is >= 1 and <= MaxPlayerLevel)
            return;
        changes.Add($"{nameof(user.Level)} {user.Level}");
        user.Level = GetLevelAtTotalXP(user.TotalXP, board.GetPlayerOrEventLevelData());
    }

    /// <summary>Replaces an invalid character by the last one for whom the player has completed a task.</summary>
    private void RepairCharacterLevel(MetaEntity meta, List<string> changes)
    {
        var characterCount = board.MakeoverData.Characters.Count;
        var lastCharacterWithTask = meta.CompletedMetaTaskItemEntities.Select(task => task.Level).Append(1).Max();
        var isCharacterValid = meta.MetaLevel >= lastCharacterWithTask && meta.MetaLevel <= characterCount;
        if (isCharacterValid)
            return;
        changes.Add($"{nameof(meta.MetaLevel)} {meta.MetaLevel}");
        meta.MetaLevel = Math.Min(lastCharacterWithTask, characterCount);
    }

    private static int GetLevelAtTotalXP(int totalXP, LevelData levels)
    {
        var level = 1;
        while (level < MaxPlayerLevel && levels.GetTotalXPAtLevelStartAndEnd(level)[1] <= totalXP)
            level++;
        return level;
    }
}
