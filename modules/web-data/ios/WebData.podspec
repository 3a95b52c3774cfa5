Pod::Spec.new do |s|
  s.name = 'WebData'
  s.version = '1.0.0'
  s.summary = 'What the web views of the app share'
  s.author = 'Orvik'
  s.homepage = 'https://orvik.example'
  s.license = 'UNLICENSED'
  s.source = { git: '' }
  s.platform = :ios, '16.4'
  s.swift_version = '5.9'
  s.static_framework = true
  s.source_files = '*.swift'
  s.dependency 'ExpoModulesCore'
end
