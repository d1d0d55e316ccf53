namespace Workbench;

// The game's cheats; those that change the record behind its back are followed by a restart.
public partial class PlayedGame
{
    /// <inheritdoc cref="PlayerCheats.Equip"/>
    public PlayedGame Equip(int level, int boosters)
    {
        PlayerCheats.Equip(level, boosters);
        Reopen();
        return this;
    }

    public void SkipMakeoverTo(int character, int tasksDone)
    {
        PlayerCheats.SkipMakeover(character, tasksDone);
        Reopen();
    }

    public void SkipIntroductions() => PlayerCheats.SkipIntroductions();

    /// <inheritdoc cref="BoardCheats.Stock"/>
    public void Stock() => BoardCheats.Stock();

    /// <summary>Calls any cheat of the game by its name.</summary>
    /// <param name="inputs">Such as "ItemSet=12".</param>
    public void CallCheat(string name, params string[] inputs)
    {
        var cheat = Cheat.Find(name);
        cheat.Call(inputs.Select(input => input.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair.ElementAtOrDefault(1) ?? ""));
        if (cheat.Mark.NeedsRestart)
            Reopen();
    }
}
