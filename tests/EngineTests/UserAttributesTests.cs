/*
 * Checks how UserAttributes keeps countries and experiment variations, by calling its setters in
 * sequence and reading back the attributes or the returned status.
 */
namespace Tests.EngineTests;

public sealed class UserAttributesTests : EngineTestBase
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so each one begins with an empty
    /// set of attributes.
    /// </summary>
    private readonly UserAttributes _attributes = new([]);

    [Fact]
    public void TheInstallCountryStaysWhenTheCountryChanges()
    {
        // An unknown country is ignored.
        _attributes.SetCountry(null);
        _attributes.SetCountry("TR");
        _attributes.SetCountry("DE");
        _attributes.SetCountry("");
        // "TR" was the first known country and stays. "DE" replaces it only as the current
        // country, and the empty text after it changes neither.
        Assert.Equal("TR", $"{_attributes.GetAttribute(UserAttributes.INSTALL_COUNTRY)}");
        Assert.Equal("DE", $"{_attributes.GetAttribute(UserAttributes.COUNTRY)}");
    }

    [Fact]
    public void EnteringAnotherVariationOfAnExperimentCountsAsAnUpdateOnce()
    {
        // Another experiment must not affect the results below.
        EnterVariation("shapes", 2);
        Assert.Equal(ExperimentEnrollmentStatus.NEW_ENTER, EnterVariation("colors", 1));
        Assert.Equal(ExperimentEnrollmentStatus.ALREADY_ENTERED, EnterVariation("colors", 1));
        // The stored variation changes from 1 to 2 with this call, so repeating it finds nothing
        // new.
        Assert.Equal(ExperimentEnrollmentStatus.UPDATE, EnterVariation("colors", 2));
        Assert.Equal(ExperimentEnrollmentStatus.ALREADY_ENTERED, EnterVariation("colors", 2));
    }

    [Fact]
    public void OnlyTheLastVariationOfEachExperimentIsSaved()
    {
        EnterVariation("shapes", 2);
        EnterVariation("colors", 1);
        EnterVariation("colors", 2);
        // "colors_2" has replaced "colors_1", while the entry of the other experiment stays.
        Assert.Equal(
            ["shapes_2", "colors_2"],
            _attributes.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_VARIATIONS)!.Select(value => $"{value}")
        );
    }

    private ExperimentEnrollmentStatus EnterVariation(string experiment, int variation) =>
        _attributes.SaveExperimentEnrollment(experiment, variation, value: null).Status;
}
