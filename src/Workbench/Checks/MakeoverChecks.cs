namespace Workbench;

/// <summary>Checks that every character has existing outfits, all texts, and three different options.</summary>
internal static class MakeoverChecks
{
    /// <summary>Makeover tasks can only grant items, boosters and currencies.</summary>
    [ContentCheck(RunsForEachProfile = true)]
    private static IEnumerable<string> FindUnsupportedMakeoverRewards() =>
        from record in CurrentGame.Balance.MakeoverTasksConfig.MetaCharacterRewardList
        where record.MetaCharacterReward is { UnlimitedEnergy: not null } or { EventCurrencyReward: not null }
        select $"makeover task {record.CharacterLevel}_{record.TaskNo} cannot give unlimited energy or the currency of an event as a reward";

    [ContentCheck]
    private static IEnumerable<string> FindCharacterErrors()
    {
        var plan = MakeoverTaskPlan.Load();
        var data = MakeoverContent.Load().CreateMakeoverData(plan);
        var figure = FigureData.Get(CharacterAppearance.FigureName);
        var skins = data
            .CharacterVisuals.SelectMany(character => character.DefaultSkins)
            .Concat(data.TaskVisuals.SelectMany(task => GetSkinsOfAllOptions(task)))
            .Concat(data.DefaultAvatarPortraits.DefaultPortraitsById.Values.SelectMany(face => face.Skins));
        foreach (var skin in skins.Distinct().Where(skin => !figure.HasSkin(skin)))
            yield return $"there is no outfit '{skin}' in the drawing of the characters";

        foreach (var task in data.TaskVisuals)
        {
            var options = Enumerable.Range(0, 3).Select(index => string.Join(' ', task.GetOptionSkins(index)));
            if (task.HasOptions && options.Where(option => option != "").Distinct().Count() < 3)
                yield return $"makeover task {task.CharacterLevel}_{task.TaskNo} must have three different options";
            var removedSkin = GetSkinsOfAllOptions(task).Intersect(task.AllRemovedSkins).FirstOrDefault();
            if (removedSkin != null)
                yield return $"makeover task {task.CharacterLevel}_{task.TaskNo} offers '{removedSkin}', but also removes it";
        }

        var keys = data
            .Characters.SelectMany(character =>
                new[] { "title", "text" }.Select(part => $"key_char_visit_{part}_{character.StoryKeySuffix}")
            )
            .Concat(data.Characters.Select(character => $"key_charname_{character.FirstCharacterLevelWithSameName}"))
            .Concat(plan.CreateTaskConfig().MainMetaTaskData.MetaTasks.Select(task => task.GetTitleKey()));
        foreach (var key in keys.Distinct().Where(key => LocalizedTexts.Find(key) is null))
            yield return $"there is no text '{key}'";
        foreach (var room in data.CharacterVisuals.Select(character => character.RoomFigureName).Distinct())
            if (room is not null && !FigureData.Exists(room))
                yield return $"there is no figure '{room}'";
    }

    private static List<string> GetSkinsOfAllOptions(MakeoverTaskVisuals task)
    {
        const int NoOption = -1;
        return task.GetSkinsOfOtherOptions(NoOption);
    }
}
