namespace RibbonRoom;

/// <summary>What a saved record must hold before the game builds on it, and what takes the place of a part that got lost.</summary>
/// <param name="board">Tells what a new player has.</param>
public sealed class SaveRepair(BoardData board) : SaveRecovery<BoardEntity>
{
    private const int HighestLevel = 10_000,
        RichestPurse = 1_000_000_000;

    public override Func<Type, object?> NewPart => New;

    public static bool HasAllParts(BoardEntity? record) =>
        record
            is {
                Positions: not null,
                Meta: not null,
                Settings: not null,
                Inventory: not null,
                BoardTask: not null,
                User: { ActiveRewards: not null, Boosters: not null, Level: >= 1 }
            };

    public override bool IsWhole(BoardEntity? record) => HasAllParts(record) && Mend(record!);

    public override bool IsOfUse(BoardEntity? record) => record?.User != null;

    /// <summary>
    /// Whatever is missing becomes a new player's, and entries without content go. What changed is logged; the answer is whether the
    /// record was in order.
    /// </summary>
    public bool Mend(BoardEntity record)
    {
        var changes = Complete(record);
        MendNumbers(record, changes);
        if (changes.Count == 0)
            return true;
        LogManager.LogWarningToAll($"The saved record was mended: {string.Join(", ", changes)}");
        return false;
    }

    /// <summary>
    /// Where a record lacks something that the copy before it may hold, as paths in its text. None is named where its numbers are wrong as
    /// well: such a record is not to be trusted.
    /// </summary>
    public override List<string> FindHoles(BoardEntity record)
    {
        if (!HasAllParts(record))
            return [];
        var holes = Complete(record);
        List<string> wrong = [];
        MendNumbers(record, wrong);
        return wrong.Count > 0 ? [] : holes;
    }

    /// <summary>
    /// What a new player has in such a place. The reader uses the constructor without arguments; a new player's takes the board's data or
    /// a switch.
    /// </summary>
    private object? New(Type type) =>
        type == typeof(BoardEntity) || type == typeof(UserEntity) ? null
        : type.GetConstructor([typeof(BoardData)]) is { } onBoard ? onBoard.Invoke([board])
        : type.GetConstructor([typeof(bool)])?.Invoke([true]);

    private List<string> Complete(BoardEntity record)
    {
        var completion = new MissingValueFiller(New, type => type == typeof(BoardPositionEntity));
        CompleteBoosters(record.User, completion.Changes);
        record.User.AvatarEntity ??= new AvatarEntity(record.Meta?.MetaLevel ?? 1);
        // A record that cannot be completed is still better than none.
        Log.Guard(() => completion.Complete(record));
        return completion.Changes;
    }

    private void MendNumbers(BoardEntity record, List<string> changes)
    {
        MendPurse(record.User, changes);
        MendProgress(record, changes);
    }

    // A booster is found by its place. One that an older version lacked could be won, but not kept.
    private void CompleteBoosters(UserEntity user, List<string> changes)
    {
        if (user.Boosters?.Contains(null!) == false && user.Boosters.Count >= board.BoosterItemList.Count)
            return;
        var saved = user.Boosters;
        user.InitBoosters(board);
        user.Boosters = [.. user.Boosters!.Select((fresh, index) => saved?.ElementAtOrDefault(index) ?? fresh)];
        changes.AddRange((saved ?? []).Index().Where(each => each.Item == null).Select(each => $".User.Boosters[{each.Index}]"));
    }

    /// <summary>With less than nothing she could never buy anything again.</summary>
    private static void MendPurse(UserEntity user, List<string> changes)
    {
        user.Coin = InReach(user.Coin, nameof(user.Coin));
        user.Gem = InReach(user.Gem, nameof(user.Gem));
        user.Energy = InReach(user.Energy, nameof(user.Energy));
        user.TotalXP = InReach(user.TotalXP, nameof(user.TotalXP));
        user.LevelXP = InReach(user.LevelXP, nameof(user.LevelXP));

        int InReach(int amount, string name)
        {
            if (amount is < 0 or > RichestPurse)
                changes.Add($"{name} {amount}");
            return Math.Clamp(amount, 0, RichestPurse);
        }
    }

    /// <summary>How far the player had come, other numbers still tell.</summary>
    private void MendProgress(BoardEntity record, List<string> changes)
    {
        var (user, meta) = (record.User, record.Meta);
        if (user.Level is < 1 or > HighestLevel)
        {
            changes.Add($"{nameof(user.Level)} {user.Level}");
            user.Level = LevelAt(user.TotalXP, board.GetLevelData());
        }
        var characters = board.MetaData.MetaCharacterList.Count;
        var character = meta.CompletedMetaTaskItemEntities.Select(task => task.Level).Append(1).Max();
        if (meta.MetaLevel >= character && meta.MetaLevel <= characters)
            return;
        changes.Add($"{nameof(meta.MetaLevel)} {meta.MetaLevel}");
        meta.MetaLevel = Math.Min(character, characters);
    }

    private static int LevelAt(int totalXP, LevelData levels)
    {
        var level = 1;
        while (level < HighestLevel && levels.GetMinMaxXPOfLevel(level)[1] <= totalXP)
            level++;
        return level;
    }
}
