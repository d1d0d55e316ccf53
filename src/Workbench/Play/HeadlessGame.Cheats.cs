namespace Workbench;

// The game's cheats; those that change the record behind its back are followed by a restart.
public partial class HeadlessGame
{
    /// <inheritdoc cref="PlayerCheats.Equip"/>
    public HeadlessGame Equip(int level, int boosters)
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

    /// <summary>Calls any cheat of the game by its name, or else presses an option of the debug panel. "TimeScale=2" alone sets one.</summary>
    /// <param name="inputs">Such as "ItemSet=12".</param>
    public void CallCheat(string name, params string[] inputs)
    {
        var values = inputs.Select(input => input.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair.ElementAtOrDefault(1) ?? "");
        var cheat = Cheat.Find(name);
        if (cheat != null)
            cheat.Call(values);
        else
            PressOption(name, values);
        if (cheat?.Mark.NeedsRestart == true)
            Reopen();
        else if (App.IsRestartDue)
            ComeBack();
    }

    private void PressOption(string name, Dictionary<string, string> values)
    {
        foreach (var (input, value) in values)
            FindOption(input).Set(value);
        if (name.Split('=', 2) is [var alone, var itsValue])
            FindOption(alone).Set(itsValue);
        else
            DebugController.Press(FindOption(name));
    }

    private static DebugOption FindOption(string name) =>
        DebugController.Instance!.Options.FirstOrDefault(option => option.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
        ?? throw new CheatRefusedException($"There is no cheat '{name}', nor an option");
}
