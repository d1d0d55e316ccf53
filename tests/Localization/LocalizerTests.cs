using Tests.EngineTests;

namespace Tests.LocalizationTests;

public sealed class LocalizerTests : IDisposable
{
    private readonly ContentCopy _content = new();
    private readonly HeadlessEngine _bench = new();

    public LocalizerTests()
    {
        _content.Write(
            "texts/en/test.json",
            """
            {
              "hello": "Hello {0}", "both": "{1} and {0}", "named": "{Count} left", "Feature_7/hello": "Ahoy",
              "RecurringEvent7Strings/hello": "Hi", "RecurringEvent7Strings/bye": "Bye", "AutumnStrings/hello": "Boo",
              "SeasonPass7Strings/hello": "Ciao", "SeasonPass7Strings/bye": "Until next season"
            }
            """
        );
        _content.Write("texts/fr/test.json", """{ "hello": "Salut {0}" }""");
    }

    public void Dispose()
    {
        _bench.Dispose();
        _content.Dispose();
    }

    [Theory]
    [InlineData("", "", "xx", "en")]
    [InlineData("", "", "fr", "fr")]
    [InlineData("", "ko", "fr", "ko")]
    [InlineData("ja", "ko", "fr", "ja")]
    [InlineData("", "../en", "de", "de")]
    public void TheTestersLanguageIsUsedFirstThenThePlayersChoiceThenTheDevicesLanguage(
        string testerLanguage,
        string chosenLanguage,
        string deviceLanguage,
        string expected
    )
    {
        Store.SetString("tavrel_custom_language", testerLanguage);
        Store.SetString("selected_language", chosenLanguage);
        Device.Language = deviceLanguage;
        Localizer.Instance.Initialize();
        Assert.Equal(expected, Localizer.Instance.GetCurrentLanguageCode());
    }

    [Fact]
    public void AChosenLanguageIsUsedFromTheNextStartOn()
    {
        Localizer.Instance.Initialize();
        Localizer.Instance.SelectLanguage("fr");
        Assert.Equal("Hello Ada", Localizer.GetText("hello", "Ada"));

        _bench.RestartProcess();
        Localizer.Instance.Initialize();
        Assert.Equal("Salut Ada", Localizer.GetText("hello", "Ada"));
        Localizer.Instance.SelectLanguage("en");
        Localizer.Instance.Initialize();
        Assert.Equal("Hello Ada", Localizer.GetText("hello", "Ada"));
    }

    [Fact]
    public void PlaceholdersAreReplacedByNumberAndStayIfTheirValueIsMissing()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("b and a", Localizer.GetText("both", new[] { "a", "b" }));
        Assert.Equal("{1} and a", Localizer.GetText("both", new[] { "a" }));
    }

    [Fact]
    public void PlaceholdersAreReplacedByName()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("3 left", Localizer.GetText("named", new { Count = 3 }));
    }

    [Fact]
    public void ATextFromTheServerFallsBackToAnyLanguageThatItHas()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("Sale", new TranslatedText { en = "Sale", fr = "" }.GetLocalizedString());
        Assert.Equal("Angebot", new TranslatedText { en = "", de = "Angebot" }.GetLocalizedString());
    }

    [Fact]
    public void ATextFromTheServerCanHaveEachLanguageOfTheGame()
    {
        Localizer.Instance.Initialize();
        var text = JsonUtils.Deserialize<TranslatedText>(
            JsonUtils.TrySerialize(Localizer.LanguageCodes.ToDictionary(language => language, language => $"in {language}"))
        )!;
        foreach (var language in Localizer.LanguageCodes)
        {
            Localizer.Instance.SelectLanguage(language);
            Localizer.Instance.Initialize();
            Assert.Equal($"in {language}", text.GetLocalizedString());
            Assert.Equal("in en", new TranslatedText { en = "in en" }.GetLocalizedString());
        }
    }

    /// <summary>An unknown language code changes nothing.</summary>
    [Fact]
    public void AChosenLanguageStaysWhenTheDevicesLanguageChangesLater()
    {
        Device.Language = "ko";
        Localizer.Instance.Initialize();
        Localizer.Instance.SelectLanguage("ko");
        Localizer.Instance.SelectLanguage("xx");
        _bench.RestartProcess();
        Device.Language = "fr";
        Localizer.Instance.Initialize();
        Assert.Equal("ko", Localizer.Instance.GetCurrentLanguageCode());
    }

    [Fact]
    public void APlayersChoiceReplacesATestersLanguageAndCanBeReplacedByALaterOne()
    {
        SetTesterLanguage("ja");
        Assert.Equal("ja", LocalizedTexts.Language);
        ChooseLanguage("unknown");
        Assert.Equal("ja", LocalizedTexts.Language);
        ChooseLanguage("fr");
        Assert.Equal("fr", LocalizedTexts.Language);
        SetTesterLanguage("ko");
        Assert.Equal("ko", LocalizedTexts.Language);

        static void SetTesterLanguage(string language)
        {
            Store.SetString(Localizer.TesterLanguageKey, language);
            Localizer.Instance.Initialize();
        }

        static void ChooseLanguage(string language)
        {
            Localizer.Instance.SelectLanguage(language);
            Localizer.Instance.Initialize();
        }
    }

    /// <summary>Names of item sets can have a variant, whose key ends in "_B".</summary>
    [Theory]
    [InlineData(true, "Variant name")]
    [InlineData(false, "Make-up")]
    public void TheVariantNameOfAnItemSetIsUsedOnlyWithTheVariantItems(bool useVariantItems, string expectedName)
    {
        const string Makeup = "key_itemsetid11",
            HairThings = "key_itemsetid12",
            EyePencil = "key_item_11_1";
        _content.Write("texts/en/test.json", $$"""{ "{{Makeup}}_B": "Variant name", "{{HairThings}}_B": "Unused name" }""");
        using var game = new HeadlessGame().Start();
        CurrentGame.Balance.BalanceItemSetConfig.UseVariantItemDictionary = useVariantItems;
        CurrentGame.MainBoardData.GetExactItemSet(11)!.UseVariantLocalization = true;

        Assert.Equal(expectedName, Localizer.GetText(Makeup));
        // The set of hair things does not use variants, and the eye pencil has no variant name.
        Assert.Equal("Hair and Hats", Localizer.GetText(HairThings));
        Assert.Equal("Eye Pencil", Localizer.GetText(EyePencil));
    }

    [Fact]
    public void ABoardEventCanHaveItsOwnTextForACommonKey()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("Ahoy", Localizer.Instance.GetLocalizedStringFromBoardEventTable(7, "hello"));
    }

    [Fact]
    public void AMissingTextIsEmpty()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("", Localizer.GetText("absent"));
    }

    [Fact]
    public void TextsOfARecurringEventComeFromItsThemeThenItsIdThenTheCommonTexts()
    {
        Localizer.Instance.Initialize();
        new Node("Master").AddComponent<MasterController>().Enabled = false;
        Assert.Equal("Hi", GetEventText("hello"));

        MasterController.Instance.MasterFeatureHandler.RegisterHandler(new AutumnEvent { ID = 7, IsInitialized = true });
        Assert.Equal("Boo", GetEventText("hello"));
        Assert.Equal("Bye", GetEventText("bye"));
        Assert.Equal("{Count} left", GetEventText("named"));

        static string GetEventText(string key) => Localizer.Instance.GetLocalizedStringFromRecurringEventTable(7, key);
    }

    [Fact]
    public void TextsOfASeasonComeFromItsThemeThenItsIdThenTheCommonTexts()
    {
        Localizer.Instance.Initialize();
        var season = new Season(new() { ID = 7 }, new() { LocalizationTableName = "AutumnStrings" }, new());
        Assert.Equal("Boo", season.GetText("hello"));
        Assert.Equal("Until next season", season.GetText("bye"));
        Assert.Equal("{Count} left", season.GetText("named"));
    }

    private sealed class AutumnEvent : ModelTests.TestFeatureHandler, IContentTextsHandler
    {
        public string LocalizationTableName => "AutumnStrings";
    }
}
