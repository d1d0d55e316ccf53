namespace Workbench;

/// <summary>Every character wears only what exists, has her texts, and is offered three different things.</summary>
internal static class MakeoverChecks
{
    /// <summary>A finished task shows and pays things, boosters and currencies, and nothing else that a reward may hold.</summary>
    [ContentCheck(EachProfile = true)]
    private static IEnumerable<string> Rewards() =>
        from record in CurrentGame.Balance.BalanceMetaTaskConfig.MetaCharacterRewardList
        where record.MetaCharacterReward is { UnlimitedEnergy: not null } or { EventCurrencyReward: not null }
        select $"makeover task {record.CharacterLevel}_{record.TaskNo} rewards unlimited energy or an event's currency, which it cannot pay";

    [ContentCheck]
    private static IEnumerable<string> Characters()
    {
        var plan = MetaTaskPlan.Load();
        var data = Wardrobe.Load().Expand(plan);
        var figure = FigureData.Get(CharacterPicture.FigureName);
        var skins = data
            .MetaCharacterTemplates.SelectMany(character => character.DefaultSkins)
            .Concat(data.MetaTaskItemList.SelectMany(task => task.OtherOptions(-1)))
            .Concat(data.AvatarPortraitAssetContainer.GameMainCharacterDictionary.Values.SelectMany(face => face.Skins));
        foreach (var skin in skins.Distinct().Where(skin => !figure.HasSkin(skin)))
            yield return $"the wardrobe has no '{skin}'";

        foreach (var task in data.MetaTaskItemList)
        {
            var options = Enumerable.Range(0, 3).Select(index => string.Join(' ', task.Option(index)));
            if (task.IsOptionalTask && options.Where(option => option != "").Distinct().Count() < 3)
                yield return $"makeover task {task.Level}_{task.TaskNo} lacks three different options";
            if (task.OtherOptions(-1).Intersect(task.SkinsRemoved).FirstOrDefault() is { } both)
                yield return $"makeover task {task.Level}_{task.TaskNo} offers '{both}', which it also takes off";
        }

        var keys = data
            .MetaCharacterList.SelectMany(character => new[] { "title", "text" }.Select(part => $"key_char_visit_{part}_{character.Story}"))
            .Concat(data.MetaCharacterList.Select(character => $"key_charname_{character.Namesake}"))
            .Concat(plan.Expand().MainMetaTaskData.MetaTasks.Select(task => task.GetTitleKey()));
        foreach (var key in keys.Distinct().Where(key => LocalizedTexts.Find(key) is null))
            yield return $"there is no text '{key}'";
        foreach (var room in data.MetaCharacterTemplates.Select(character => character.BackgroundAnimationReference).Distinct())
            if (room is not null && !FigureData.Exists(room))
                yield return $"there is no figure '{room}'";
    }
}
