/*
 * Checks the rewards of makeover tasks in each configuration profile, and separately the
 * characters, whose data does not depend on a check per profile. For the latter,
 * FindCharacterErrors loads the plan, builds the data from it and joins the findings of four
 * helpers, which look up outfits, options, texts and room figures.
 */
namespace Workbench;

/// <summary>Checks that every character has all texts and three different options, and that its outfits exist.</summary>
internal static class MakeoverChecks
{
    /// <summary>Makeover tasks can only grant items, boosters and currencies.</summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindUnsupportedMakeoverRewards() =>
        from record in CurrentGame.Balance.MakeoverTasksConfig.MetaCharacterRewardList
        where record.MetaCharacterReward is { UnlimitedEnergy: not null } or { EventCurrencyReward: not null }
        select $"makeover task {record.CharacterLevel}_{record.TaskNo} cannot give unlimited energy or the currency of an event as a reward";

    [ContentCheck]
    private static IEnumerable<string> FindCharacterErrors()
    {
        var plan = MakeoverTaskPlan.Load();
        // Built from the same plan that FindMissingTexts gets, so that visuals and task titles
        // describe the same tasks.
        var data = MakeoverDataBuilder.Load().CreateMakeoverData(plan);
        return FindMissingSkins(data)
            .Concat(data.TaskVisuals.SelectMany(FindMakeoverOptionErrors))
            .Concat(FindMissingTexts(data, plan))
            .Concat(FindMissingRoomFigures(data));
    }

    /// <summary>
    /// Gathers outfits from default looks, task options and portraits. Duplicates go before the
    /// lookup, so a missing outfit is named once, however many places wear it.
    /// </summary>
    private static IEnumerable<string> FindMissingSkins(MakeoverData data)
    {
        var figure = FigureData.Get(CharacterAppearance.CharacterFigureName);
        return data
            .CharacterVisuals.SelectMany(character => character.DefaultSkins)
            .Concat(data.TaskVisuals.SelectMany(GetSkinsOfAllOptions))
            .Concat(data.DefaultAvatarPortraits.DefaultPortraitsById.Values.SelectMany(face => face.Skins))
            .Distinct()
            .Where(skin => !figure.HasSkin(skin))
            .Select(skin => $"there is no outfit '{skin}' in the drawing of the characters");
    }

    private static IEnumerable<string> FindMakeoverOptionErrors(MakeoverTaskVisuals task)
    {
        // Joins the outfits of an option into one text, so that options are compared as a whole
        // and in order. Being lazy, it asks for options only if HasOptions is true.
        var options = Enumerable.Range(0, 3).Select(index => string.Join(' ', task.GetOptionSkins(index)));
        // Empty options are dropped before counting: "a", "b" and "" leave two, which is too few,
        // and so do "a", "b" and "a".
        if (task.HasOptions && options.Where(option => option != "").Distinct().Count() < 3)
            yield return $"makeover task {task.CharacterLevel}_{task.TaskNo} must have three different options";
        // Names only the first clash of a task; another shows up once that is gone.
        var removedSkin = GetSkinsOfAllOptions(task).Intersect(task.AllRemovedSkins).FirstOrDefault();
        if (removedSkin != null)
            yield return $"makeover task {task.CharacterLevel}_{task.TaskNo} offers '{removedSkin}', but also removes it";
    }

    private static IEnumerable<string> FindMissingTexts(MakeoverData data, MakeoverTaskPlan plan)
    {
        var visitKeys = data.Characters.SelectMany(character =>
            new[] { "title", "text" }.Select(part => $"key_char_visit_{part}_{character.StoryKeySuffix}")
        );
        // Characters who share a name share the key of the first level that bears it, and Distinct
        // below keeps a missing one from being reported twice.
        var nameKeys = data.Characters.Select(character => $"key_charname_{character.FirstCharacterLevelWithSameName}");
        var taskTitleKeys = plan.CreateTasksConfig().MainMetaTaskData.MetaTasks.Select(task => task.GetTitleTextKey());
        return visitKeys
            .Concat(nameKeys)
            .Concat(taskTitleKeys)
            .Distinct()
            .Where(key => LocalizedTexts.Find(key) is null)
            .Select(key => $"there is no text '{key}'");
    }

    /// <summary>
    /// A character without a room figure has null here, which is allowed.
    /// </summary>
    private static IEnumerable<string> FindMissingRoomFigures(MakeoverData data) =>
        data
            .CharacterVisuals.Select(character => character.RoomFigureName)
            .Distinct()
            .Where(room => room is not null && !FigureData.Exists(room))
            .Select(room => $"there is no figure '{room}'");

    private static List<string> GetSkinsOfAllOptions(MakeoverTaskVisuals task)
    {
        // No option has this index, so none is left out and the outfits of all come back.
        const int NoOption = -1;
        return task.GetSkinsOfOtherOptions(NoOption);
    }
}
