namespace Workbench;

// Calls the game's cheats, and restarts the game after those that change the save data directly.
public partial class HeadlessGame
{
    /// <inheritdoc cref="PlayerCheats.Equip"/>
    public HeadlessGame SetPlayerLevelAndBoosters(int level, int boosters)
    {
        PlayerCheats.Equip(level, boosters);
        Restart();
        return this;
    }

    public void SetMakeoverProgress(int character, int completedTaskCount)
    {
        PlayerCheats.SkipMakeover(character, completedTaskCount);
        Restart();
    }

    public void SkipIntroductionPopups() => PlayerCheats.SkipIntroductions();

    /// <inheritdoc cref="BoardCheats.Stock"/>
    public void PutItemsForNextTaskOnBoard() => BoardCheats.Stock();

    /// <summary>
    /// Calls the cheat or presses the option of the debug panel with this name. "TimeScale=2" only sets the value of an option.
    /// </summary>
    /// <param name="inputs">Inputs such as "ItemSet=12".</param>
    public void CallCheat(string name, params string[] inputs)
    {
        var values = inputs.Select(input => input.Split('=', 2)).ToDictionary(pair => pair[0], pair => pair.ElementAtOrDefault(1) ?? "");
        var cheat = Cheat.FindByName(name);
        if (cheat != null)
            cheat.RunWithArguments(values);
        else
            SetOrPressDebugOption(name, values);
        if (cheat?.Attribute.NeedsRestart == true)
            Restart();
        else if (App.IsRestartPending)
            WaitForPossibleRestart();
    }

    private static void SetOrPressDebugOption(string name, Dictionary<string, string> inputs)
    {
        foreach (var (inputName, inputValue) in inputs)
            FindDebugOption(inputName).SetValue(inputValue);
        if (name.Split('=', 2) is [var optionName, var value])
            FindDebugOption(optionName).SetValue(value);
        else
            DebugPanelController.PressOptionAndReportUse(FindDebugOption(name));
    }

    private static DebugOption FindDebugOption(string name) =>
        DebugPanelController.Instance!.Options.FirstOrDefault(option => option.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
        ?? throw new CheatRefusedException($"There is no cheat or debug option '{name}'. \"./dev cheats\" lists them");
}
