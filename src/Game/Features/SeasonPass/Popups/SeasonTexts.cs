namespace RibbonRoom;

public static class SeasonTexts
{
    /// <summary>Replaces the common season texts of a view with those of this season.</summary>
    public static void ShowSeasonTexts(this Season season, Node view)
    {
        foreach (var label in view.GetComponentsInChildren<Label>())
            if (label.TextKey?.StartsWith("season_pass_", StringComparison.Ordinal) == true)
                label.Text = season.GetSeasonText(label.TextKey);
    }
}
